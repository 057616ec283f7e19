/** The driver that a new window and a new driver group start with, in the units of the form. */
export const DEFAULT_DRIVER = {
  Fs: 40,
  Qts: 0.38,
  Qes: 0.42,
  Qms: 5.2,
  Vas: 90,
  Re: 5.7,
  Le: 1.2,
  Bl: 14.5,
  Mms: 85,
  Xmax: 8.5,
  Pe: 300,
  Sd: 530,
  SPL1W: 97.5,
}

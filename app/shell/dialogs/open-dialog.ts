/** Whether a dialog lies over the window. What is behind it takes no keys and doesn't move. */
export const isDialogOpen = (): boolean =>
  [...document.querySelectorAll('.modal-overlay')].some(dialog => dialog.getClientRects().length > 0)

/*
 * Holds the offline assistant's knowledge as a constant table of articles, written in Indonesian.
 * `articleFor` runs each article's patterns over the lower-cased question and takes the article
 * with the highest count; `answerTo` then prints its title and lines, and when nothing scores it
 * lists the titles instead. Nothing is computed from the question: its numbers can help to choose
 * an article, but never fill in a formula. The order of the table matters, since of equal scores
 * the earlier article wins. The one value brought in from outside is `QUIET_SPEED`, put into the
 * port article once, when the module loads.
 */
import { QUIET_SPEED } from '../../../core/limits'

/**
 * The score counts patterns, not hits: "birch plywood" matches a single pattern and gives one
 * point, "mdf atau birch" gives two. "port untuk subwoofer" gives one point each to the port and
 * the volume article, and the port article answers because it stands first; "volume port untuk
 * subwoofer 12 inci" gives the volume article three and lets it win. `\b` keeps short words from
 * matching inside longer ones: "support" is no "port", "subwoofer" no "woofer". A pattern must not
 * carry the `g` flag, as `test` would then start from where its last match ended and could miss a
 * repeated question.
 */
export interface Article {
  /**
   * Shown in two places: in bold above the article's lines, and behind a bullet in the list of
   * topics when no article scores. So it has to make sense by itself, stay on one line and hold no
   * asterisks, which would upset the bold mark. It isn't searched: a word of it scores only where
   * a pattern covers it. "Volume box subwoofer ported 12 inci", asked as it stands, gets four
   * points, while "box" adds nothing. A new article needs patterns that catch its own title, or a
   * user who copies that topic from the list gets the list again.
   */
  title: string
  /** Each that is found in the question, in lower case, is a point for the article. */
  words: RegExp[]
  /**
   * Joined by line breaks below the title, with the offline note at the end, so a `**` or a
   * backtick must close in the entry that opens it. Decimals take a comma. The formulas for `Vb`
   * and `Fb` stand in both the volume and the T/S article and have to change together. A figure
   * can be checked by hand: with D 10, N 1, Vb 50 and Fb 40 the port is 29.45 − 7.32 = 22.1 cm
   * long, with D 20 it is 117.81 − 14.64 = 103.2 cm, hence "more than four times longer".
   */
  lines: string[]
}

/** What the assistant knows without a provider. No figure here is about the open design. */
export const ARTICLES: Article[] = [
  {
    title: 'Diameter dan panjang port',
    words: [/\bport(nya|s)?\b/, /diameter/, /\bvents?\b|chuff|desis/, /tuning|\bfb\b/],
    lines: [
      'Port yang lebih besar menurunkan kecepatan udara, jadi desis (chuffing) dan kompresi berkurang. Harganya: untuk tuning yang sama port harus lebih panjang.',
      '`L = 23562 × D² × N / (Vb × Fb²) − 0,732 × D`',
      'L dan D dalam cm, Vb dalam liter, Fb dalam Hz, N jumlah port.',
      '• Diameter dua kali lipat: kecepatan udara seperempatnya, port lebih dari empat kali lebih panjang.',
      '• Diperbesar tanpa diperpanjang: Fb naik, dan di bawah Fb konus kehilangan beban.',
      `• Jaga kecepatan puncak di bawah kira-kira ${QUIET_SPEED} m/s; port dengan flare tahan lebih.`,
      '• Port panjang beresonansi sendiri di sekitar `343 / (2 × L)` Hz (L dalam m) dan memakan volume box.',
      '• Beri jarak minimal satu diameter antara ujung port dan dinding.',
    ],
  },
  {
    title: 'Volume box subwoofer ported 12 inci',
    words: [/volume|liter/, /\bsub(woofer)?s?\b/, /\b12 ?("|in)/, /ideal|ported/],
    lines: [
      'Volume ditentukan oleh parameter T/S, bukan oleh diameter driver. Titik awal untuk respons rata (Vb dan Vas dalam liter, frekuensi dalam Hz):',
      '`Vb = 15 × Vas × Qts^2,87`',
      '`Fb = 0,42 × Fs × Qts^−0,9`',
      '`F3 = 0,26 × Fs × Qts^−1,4`',
      '• Kisaran lazim 12 inci: PA 40–70 L dengan tuning 40–50 Hz, subwoofer rumah 60–120 L dengan tuning 20–30 Hz.',
      '• Untuk sealed: `Vb = Vas / ((Qtc / Qts)² − 1)`, dengan Qtc sekitar 0,7.',
      '• Semua itu volume bersih: tambahkan ruang untuk driver, port, dan bracing.',
      '• Pasang high-pass sedikit di bawah Fb, karena di bawah tuning ekskursi naik tajam.',
      'Isi T/S driver Anda, lalu periksa respons dan ekskursinya di tab Simulation.',
    ],
  },
  {
    title: 'MDF dan birch plywood',
    words: [/\bmdf\b/, /birch|plywood|multiplek|triplek/, /material|bahan|kayu/],
    lines: [
      '• **MDF**: sekitar 750 kg/m³, modulus 3–4 GPa. Seragam, murah, mudah di-router dan dicat, redamannya lebih tinggi. Berat, mengembang bila basah, dan lemah memegang sekrup di tepinya.',
      '• **Birch plywood**: sekitar 620–700 kg/m³, modulus dua kali MDF atau lebih. Tahan benturan dan lembap, kuat memegang sekrup, lebih mahal.',
      'Resonansi panel sebanding dengan `t × √(E / ρ)`, jadi pada tebal yang sama birch beresonansi kira-kira 1,5 kali lebih tinggi.',
      'Pilih MDF 18–25 mm untuk rumah dan studio, birch 15–18 mm untuk PA dan touring. Kabinet yang digantung jangan dibuat dari MDF.',
    ],
  },
  {
    title: 'Bracing dan resonansi panel',
    words: [/\bbrac(e|es|ing)|penguat/, /panel/, /resona|getar/],
    lines: [
      'Bracing membagi panel menjadi bidang kecil, sehingga resonansinya naik ke frekuensi yang lebih sulit tereksitasi. Untuk panel a × b (m) yang ditumpu di tepinya:',
      '`f = (π/2) × t × √(E / (12 × ρ × (1 − ν²))) × (1/a² + 1/b²)`',
      't tebal (m), E modulus (Pa), ρ massa jenis (kg/m³), ν sekitar 0,3.',
      '• Kedua sisi bidang dibagi dua: frekuensi naik empat kali. Tebal dua kali: naik dua kali.',
      '• Mulai dari panel terbesar. Untuk papan 18 mm, jaga bentang bebas di bawah 200–300 mm.',
      '• Hubungkan dinding yang berhadapan, dan buat bentangnya tidak sama besar.',
      '• Lubangi brace supaya udara lewat, dan jauhkan dari mulut port.',
      '• Untuk subwoofer, dorong resonansi minimal satu oktaf di atas crossover.',
    ],
  },
  {
    title: 'Alignment Butterworth dan Chebyshev',
    words: [/butterworth/, /cheb/, /alignment/, /bessel|qb3|\bqtc\b/],
    lines: [
      'Alignment adalah bentuk respons high-pass dari driver di dalam box-nya.',
      '• **Butterworth**: paling rata, tanpa riak. Sealed: Qtc 0,707. Ported (B4): Qts sekitar 0,38–0,40 dengan Fb = Fs. Pilihan umum.',
      '• **Chebyshev**: ada riak, dan transiennya berdering lebih lama. Sealed: Qtc di atas 0,707, box lebih kecil. Ported (C4): Qts di atas 0,4, box lebih besar dan F3 lebih rendah. Pakai bila jangkauan bawah lebih penting daripada ketepatan.',
      '• **Bessel**: group delay paling rata, turun lebih awal. Sealed: Qtc 0,577.',
      '• **QB3**: ported untuk Qts di bawah 0,38; box kecil, F3 di atas Fs.',
    ],
  },
  {
    title: 'Merancang bookshelf 2-way',
    words: [/bookshelf/, /\b(2|two|dua)[- ]?(way|jalur)/, /tweeter/, /\bwoofer/],
    lines: [
      'Dalam mode offline saya tidak bisa mengubah desain. Langkahnya:',
      '1. Aktifkan Multi-Way, lalu pilih preset atau isi T/S untuk grup woofer dan grup tweeter.',
      '2. Hitung box woofer: `Qtc = Qts × √(1 + Vas / Vb)`. Bila dekat 0,7, sealed sudah cocok; bila jauh di bawahnya, coba ported.',
      '3. Pilih crossover minimal dua kali Fs tweeter, dan sebelum woofer menyempit. Untuk woofer 6,5 inci dan dome 1 inci lazimnya 1,8–2,5 kHz, Linkwitz-Riley orde 4.',
      '4. Turunkan gain tweeter sebesar selisih sensitivitas kedua driver.',
      '5. Jaga jarak pusat kedua driver di bawah satu panjang gelombang crossover (`343 / f` m).',
      '6. Perhitungkan baffle step, sampai 6 dB di sekitar `115 / lebar baffle (m)` Hz, lalu ukur hasil jadinya.',
    ],
  },
  {
    title: 'Parameter T/S dan pilihan enclosure',
    words: [/\bt\/s\b|thiele/, /\b(qts|qes|qms|vas|fs|xmax|ebp)\b/, /enclosure|sealed|tertutup/, /parameter/],
    lines: [
      'Fs adalah resonansi driver, Qts redamannya, Vas volume udara yang selentur suspensinya.',
      '`Qts = Qes × Qms / (Qes + Qms)`',
      '• `EBP = Fs / Qes`: di bawah 50 cenderung sealed, di atas 100 ported, di antaranya bisa keduanya.',
      '• Sealed: `Vb = Vas / ((Qtc / Qts)² − 1)` dan `Fc = Fs × Qtc / Qts`; turun 12 dB/oktaf.',
      '• Ported: `Vb = 15 × Vas × Qts^2,87` dan `Fb = 0,42 × Fs × Qts^−0,9`; turun 24 dB/oktaf.',
      '• Level bass maksimum dibatasi oleh `Vd = Sd × Xmax`. Satu oktaf lebih rendah pada level yang sama butuh ekskursi empat kali.',
    ],
  },
  {
    title: 'Konstruksi dan persiapan CNC',
    words: [
      /\bcnc\b|\bdxf\b/,
      /konstruksi|construction|rakit/,
      /sambungan|joint|dado|rabbet/,
      /potong|cut ?list/,
    ],
    lines: [
      '• Ukur tebal papan yang sebenarnya: papan "18 mm" sering meleset setengah milimeter.',
      '• Dado dan rabbet memudahkan perakitan dan menambah bidang lem. Dalamnya sepertiga sampai setengah tebal papan, dengan kelonggaran 0,1–0,2 mm.',
      '• Mata router tidak bisa membuat sudut dalam yang tajam: beri dogbone sebesar radiusnya.',
      '• Sisakan jarak antar panel minimal sebesar diameter mata pada lembar 2440 × 1220 mm.',
      '• Lem dan rapatkan semua sambungan. Kebocoran mengurangi bass dan berdesis.',
      '• Volume bersih = volume dalam − driver − port − bracing.',
    ],
  },
  {
    title: 'Respons frekuensi dan ruangan',
    words: [/respons|simulas|simulat/, /frekuensi|frequency/, /\broom\b|ruang/, /\bf3\b|\bspl\b/],
    lines: [
      'Kurva simulasi berlaku untuk 1 W pada 1 m di setengah ruang (box di atas lantai, tanpa dinding). F3 adalah titik −3 dB-nya.',
      '• Daya dua kali: +3 dB. Jarak dua kali di ruang terbuka: −6 dB.',
      '• Lantai sudah terhitung. Tiap dinding di dekat box menambah 3–6 dB pada bass; box yang digantung bebas kehilangan sampai 6 dB.',
      '• Mode ruang aksial: `f = n × 343 / (2 × L)`, L jarak dinding dalam m.',
      '• Di bawah `2000 × √(T60 / V)` Hz (V dalam m³) mode ruang menentukan respons: pindahkan box dulu, baru pakai EQ.',
      '• Pantulan dinding di belakang box membuat lembah di `343 / (4 × jarak)` Hz, yang tidak bisa diisi dengan EQ.',
    ],
  },
  {
    title: 'Array, crossover, dan DSP',
    words: [/array|splay/, /crossover|xover|linkwitz/, /\bdsp\b|delay|limiter/, /cardioid|end-?fire/],
    lines: [
      '• Line array turun sekitar 3 dB per dua kali jarak sampai `L² × f / (2 × 343)` m (L panjang array), setelah itu 6 dB.',
      '• Splay kecil di atas untuk penonton jauh, makin besar ke bawah.',
      '• Jarak antar subwoofer paling jauh setengah panjang gelombang frekuensi tertingginya: 1,7 m untuk 100 Hz.',
      '• Delay: 2,92 ms per meter. End-fire: tunda box depan sebesar jaraknya dari box paling belakang. Cardioid gradien: tunda box belakang sebesar jaraknya dan balik polaritasnya.',
      '• Linkwitz-Riley: kedua jalur −6 dB di titik crossover. Orde 4 sefase; pada orde 2 satu jalur dibalik.',
      '• Limiter: `V = √(P × Z)` volt RMS, dengan P daya kontinu driver, atau daya yang membawa konus ke Xmax bila itu lebih kecil, dan Z impedansi nominalnya.',
    ],
  },
]

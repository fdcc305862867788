// The mails with codes, in the languages that the app speaks.
import { LIFE_MINUTES, type CodeType } from './codes.ts';

/**
 * The texts of one language: three subjects, of which a mail uses one, and two sentences that
 * together make its body. codeMail takes out `code` and `hint` by name and treats the remaining
 * fields as subjects, so a further field that isn't a subject has to be taken out there as well.
 */
interface Words {
  /**
   * Subject for a sign-up code. The field's name has to equal the code type 'signup', because
   * codeMail uses the type itself as the key. Subjects are sent as they stand: a placeholder in
   * one wouldn't be filled in.
   */
  signup: string;
  /**
   * Subject for a code that leads to a new password, again looked up by the type of the same name,
   * 'recovery'.
   */
  recovery: string;
  /**
   * Subject for a code of any type other than 'signup' and 'recovery'. Unlike the two above, its
   * name is a fixed fallback in codeMail and needn't match a code type.
   */
  change: string;
  /**
   * First paragraph of the body. It has to contain {{code}} exactly once: codeMail replaces only
   * the first occurrence, and without one the mail would go out without its code.
   */
  code: string;
  /** A sentence that tells how long the code is valid, in the plural form for that number of minutes. */
  hint: string;
}

/**
 * Lets each language below be written as five strings in a fixed order: the three subjects, the
 * sentence with the code, then the hint. The compiler notices a missing text but not two swapped
 * ones, since all five are strings, so a new translation needs its order checked by eye.
 */
const words = (signup: string, recovery: string, change: string, code: string, hint: string): Words => ({
  signup,
  recovery,
  change,
  code,
  hint,
});

/**
 * Used when a header names no language from the map below, and also when there is no header.
 * English has no entry of its own in the map, so 'en' and 'en-GB' arrive here by failing both
 * lookups in codeMail.
 */
const ENGLISH = words(
  'Your Varnelle code',
  'Your code for a new Varnelle password',
  'Your code for another Varnelle address',
  '{{code}} is your code.',
  "It works for {{minutes}} minutes. If you didn't ask for it, ignore this mail.",
);

/**
 * Keys are compared exactly, including case, with the tag from the header and then with its part
 * before the first hyphen. A plain key therefore serves its regions too, as 'pt' does for 'pt-BR',
 * while 'zh-TW' has an entry of its own that is found before 'zh'. Being a Map, it yields
 * undefined for a header such as 'constructor', where a plain object would return an inherited
 * member. The hints are worded for the current LIFE_MINUTES: when that number changes, plural
 * forms may have to change with it, as in Arabic, where 3 to 10 minutes take another form than 11.
 */
const WORDS = new Map<string, Words>([
  [
    'ar',
    words(
      'رمزك في Varnelle',
      'رمزك لكلمة مرور جديدة في Varnelle',
      'رمزك لتغيير بريدك الإلكتروني في Varnelle',
      '{{code}} هو رمزك.',
      'الرمز صالح لمدة {{minutes}} دقائق. إذا لم تطلبه، فتجاهل هذه الرسالة.',
    ),
  ],
  [
    'bn',
    words(
      'আপনার Varnelle কোড',
      'নতুন Varnelle পাসওয়ার্ডের জন্য আপনার কোড',
      'Varnelle-এ ইমেইল বদলানোর জন্য আপনার কোড',
      '{{code}} আপনার কোড।',
      'কোডটি {{minutes}} মিনিট কাজ করবে। আপনি না চেয়ে থাকলে এই ইমেইলটি উপেক্ষা করুন।',
    ),
  ],
  [
    'cs',
    words(
      'Váš kód pro Varnelle',
      'Váš kód pro nové heslo do Varnelle',
      'Váš kód pro změnu e-mailu ve Varnelle',
      '{{code}} je váš kód.',
      'Platí {{minutes}} minut. Pokud jste o něj nežádali, tento e-mail ignorujte.',
    ),
  ],
  [
    'da',
    words(
      'Din Varnelle-kode',
      'Din kode til en ny Varnelle-adgangskode',
      'Din kode til en anden e-mailadresse i Varnelle',
      '{{code}} er din kode.',
      'Den gælder i {{minutes}} minutter. Har du ikke bedt om den, så se bort fra denne mail.',
    ),
  ],
  [
    'de',
    words(
      'Dein Varnelle-Code',
      'Dein Code für ein neues Varnelle-Passwort',
      'Dein Code für eine andere E-Mail-Adresse bei Varnelle',
      '{{code}} ist dein Code.',
      'Er gilt {{minutes}} Minuten. Wenn du ihn nicht angefordert hast, ignoriere diese E-Mail.',
    ),
  ],
  [
    'el',
    words(
      'Ο κωδικός σας για το Varnelle',
      'Ο κωδικός σας για νέο κωδικό πρόσβασης στο Varnelle',
      'Ο κωδικός σας για αλλαγή email στο Varnelle',
      '{{code}} είναι ο κωδικός σας.',
      'Ισχύει για {{minutes}} λεπτά. Αν δεν τον ζητήσατε, αγνοήστε αυτό το email.',
    ),
  ],
  [
    'es',
    words(
      'Tu código de Varnelle',
      'Tu código para una nueva contraseña de Varnelle',
      'Tu código para cambiar el correo de Varnelle',
      '{{code}} es tu código.',
      'Sirve durante {{minutes}} minutos. Si no lo pediste, ignora este correo.',
    ),
  ],
  [
    'fi',
    words(
      'Varnelle-koodisi',
      'Koodisi uutta Varnelle-salasanaa varten',
      'Koodisi Varnellen sähköpostiosoitteen vaihtoon',
      '{{code}} on koodisi.',
      'Se on voimassa {{minutes}} minuuttia. Jos et pyytänyt sitä, voit jättää tämän viestin huomiotta.',
    ),
  ],
  [
    'fr',
    words(
      'Votre code Varnelle',
      'Votre code pour un nouveau mot de passe Varnelle',
      "Votre code pour changer d'adresse e-mail Varnelle",
      '{{code}} est votre code.',
      "Il est valable {{minutes}} minutes. Si vous ne l'avez pas demandé, ignorez cet e-mail.",
    ),
  ],
  [
    'he',
    words(
      'הקוד שלך ל-Varnelle',
      'הקוד שלך לסיסמה חדשה ב-Varnelle',
      'הקוד שלך לשינוי האימייל ב-Varnelle',
      '{{code}} הוא הקוד שלך.',
      'הוא תקף ל-{{minutes}} דקות. אם לא ביקשת אותו, אפשר להתעלם מהאימייל הזה.',
    ),
  ],
  [
    'hi',
    words(
      'आपका Varnelle कोड',
      'नए Varnelle पासवर्ड के लिए आपका कोड',
      'Varnelle पर ईमेल बदलने के लिए आपका कोड',
      '{{code}} आपका कोड है।',
      'यह {{minutes}} मिनट तक काम करेगा। अगर आपने इसे नहीं मँगाया, तो इस ईमेल को अनदेखा करें।',
    ),
  ],
  [
    'hu',
    words(
      'A Varnelle-kódod',
      'A kódod az új Varnelle-jelszóhoz',
      'A kódod a Varnelle e-mail-címed módosításához',
      '{{code}} a kódod.',
      '{{minutes}} percig érvényes. Ha nem te kérted, hagyd figyelmen kívül ezt az e-mailt.',
    ),
  ],
  [
    'id',
    words(
      'Kode Varnelle Anda',
      'Kode Anda untuk kata sandi Varnelle baru',
      'Kode Anda untuk mengganti email Varnelle',
      '{{code}} adalah kode Anda.',
      'Kode ini berlaku selama {{minutes}} menit. Jika Anda tidak memintanya, abaikan email ini.',
    ),
  ],
  [
    'it',
    words(
      'Il tuo codice Varnelle',
      'Il tuo codice per una nuova password Varnelle',
      "Il tuo codice per cambiare l'email di Varnelle",
      '{{code}} è il tuo codice.',
      "Vale per {{minutes}} minuti. Se non l'hai richiesto, ignora questa email.",
    ),
  ],
  [
    'ja',
    words(
      'Varnelleのコード',
      'Varnelleの新しいパスワード用コード',
      'Varnelleのメールアドレス変更用コード',
      '{{code}} があなたのコードです。',
      'コードは{{minutes}}分間有効です。お心当たりがない場合は、このメールを無視してください。',
    ),
  ],
  [
    'ko',
    words(
      'Varnelle 코드',
      '새 Varnelle 비밀번호를 위한 코드',
      'Varnelle 이메일 변경을 위한 코드',
      '{{code}} 코드를 입력해 주세요.',
      '코드는 {{minutes}}분 동안 유효합니다. 요청하지 않으셨다면 이 이메일을 무시해 주세요.',
    ),
  ],
  [
    'ms',
    words(
      'Kod Varnelle anda',
      'Kod anda untuk kata laluan Varnelle baharu',
      'Kod anda untuk menukar e-mel Varnelle',
      '{{code}} ialah kod anda.',
      'Kod ini sah selama {{minutes}} minit. Jika anda tidak memintanya, abaikan e-mel ini.',
    ),
  ],
  [
    'nl',
    words(
      'Je Varnelle-code',
      'Je code voor een nieuw Varnelle-wachtwoord',
      'Je code voor een ander e-mailadres bij Varnelle',
      '{{code}} is je code.',
      'De code is {{minutes}} minuten geldig. Heb je er niet om gevraagd? Negeer dan deze e-mail.',
    ),
  ],
  [
    'no',
    words(
      'Varnelle-koden din',
      'Koden din for et nytt Varnelle-passord',
      'Koden din for en annen e-postadresse i Varnelle',
      '{{code}} er koden din.',
      'Den gjelder i {{minutes}} minutter. Hvis du ikke ba om den, kan du se bort fra denne e-posten.',
    ),
  ],
  [
    'pl',
    words(
      'Twój kod Varnelle',
      'Twój kod do nowego hasła Varnelle',
      'Twój kod do zmiany adresu e-mail w Varnelle',
      '{{code}} to Twój kod.',
      'Jest ważny przez {{minutes}} minut. Jeśli to nie Ty o niego prosisz, zignoruj tę wiadomość.',
    ),
  ],
  [
    'pt',
    words(
      'Seu código do Varnelle',
      'Seu código para uma nova senha do Varnelle',
      'Seu código para trocar o e-mail do Varnelle',
      '{{code}} é o seu código.',
      'Ele vale por {{minutes}} minutos. Se você não o pediu, ignore este e-mail.',
    ),
  ],
  [
    'ro',
    words(
      'Codul tău Varnelle',
      'Codul tău pentru o parolă Varnelle nouă',
      'Codul tău pentru schimbarea emailului Varnelle',
      '{{code}} este codul tău.',
      'Este valabil {{minutes}} minute. Dacă nu l-ai cerut, ignoră acest email.',
    ),
  ],
  [
    'ru',
    words(
      'Ваш код Varnelle',
      'Ваш код для нового пароля Varnelle',
      'Ваш код для смены почты в Varnelle',
      '{{code}} — ваш код.',
      'Он действует {{minutes}} минут. Если вы его не запрашивали, просто проигнорируйте это письмо.',
    ),
  ],
  [
    'sv',
    words(
      'Din Varnelle-kod',
      'Din kod för ett nytt Varnelle-lösenord',
      'Din kod för en annan e-postadress i Varnelle',
      '{{code}} är din kod.',
      'Den gäller i {{minutes}} minuter. Om du inte har bett om den kan du bortse från det här mejlet.',
    ),
  ],
  [
    'th',
    words(
      'รหัส Varnelle ของคุณ',
      'รหัสสำหรับตั้งรหัสผ่าน Varnelle ใหม่',
      'รหัสสำหรับเปลี่ยนอีเมล Varnelle',
      '{{code}} คือรหัสของคุณ',
      'รหัสใช้ได้ {{minutes}} นาที หากคุณไม่ได้ขอ โปรดเพิกเฉยต่ออีเมลนี้',
    ),
  ],
  [
    'tl',
    words(
      'Ang Varnelle code mo',
      'Ang code mo para sa bagong Varnelle password',
      'Ang code mo para palitan ang email sa Varnelle',
      '{{code}} ang code mo.',
      'Gagana ito nang {{minutes}} minuto. Kung hindi mo ito hiningi, balewalain ang email na ito.',
    ),
  ],
  [
    'tr',
    words(
      'Varnelle kodunuz',
      'Yeni Varnelle şifreniz için kodunuz',
      'Varnelle e-posta değişikliği için kodunuz',
      '{{code}} kodunuzdur.',
      'Kod {{minutes}} dakika geçerlidir. Kodu siz istemediyseniz bu e-postayı dikkate almayın.',
    ),
  ],
  [
    'uk',
    words(
      'Ваш код Varnelle',
      'Ваш код для нового пароля Varnelle',
      'Ваш код для зміни пошти у Varnelle',
      '{{code}} — ваш код.',
      'Він діє {{minutes}} хвилин. Якщо ви його не запитували, просто проігноруйте цей лист.',
    ),
  ],
  [
    'vi',
    words(
      'Mã Varnelle của bạn',
      'Mã để đặt mật khẩu Varnelle mới',
      'Mã để đổi email Varnelle',
      '{{code}} là mã của bạn.',
      'Mã có hiệu lực trong {{minutes}} phút. Nếu bạn không yêu cầu, hãy bỏ qua email này.',
    ),
  ],
  [
    'zh',
    words(
      '您的 Varnelle 验证码',
      '用于设置新 Varnelle 密码的验证码',
      '用于更换 Varnelle 邮箱的验证码',
      '{{code}} 是您的验证码。',
      '验证码在 {{minutes}} 分钟内有效。如果不是您本人请求的，请忽略此邮件。',
    ),
  ],
  [
    'zh-TW',
    words(
      '您的 Varnelle 驗證碼',
      '用於設定新 Varnelle 密碼的驗證碼',
      '用於變更 Varnelle 電子郵件的驗證碼',
      '{{code}} 是您的驗證碼。',
      '驗證碼在 {{minutes}} 分鐘內有效。如果不是您本人要求的，請忽略這封郵件。',
    ),
  ],
]);

/** Writes the mail in the first language of `languages`, an Accept-Language header. */
export function codeMail(code: string, type: CodeType, languages: string | null) {
  // Cuts at the first comma or semicolon, so 'de-AT,de;q=0.9,en;q=0.8' gives 'de-AT' and
  // 'fr;q=0.8' gives 'fr'. The order in the header decides, and the q weights aren't read. A
  // missing header becomes an empty string, which matches no key and so ends in English.
  const [language = ''] = (languages ?? '').split(/[,;]/);
  // Tries the full tag before the bare language; the other way round, 'zh-TW' would get the texts
  // of 'zh'. 'de-AT' misses at first and then finds 'de'. Later languages of the header aren't
  // tried: 'eo,de' gives English, not German. The field `code` is renamed to `sentence` because
  // the parameter `code` already has that name in this function. `subjects` is a new object with
  // the three remaining fields, so the shared entry in the map stays untouched.
  const {
    code: sentence,
    hint,
    ...subjects
  } = WORDS.get(language) ?? WORDS.get(language.split('-')[0]!) ?? ENGLISH;
  // Leaves out the recipient: the callers in Accounts add `to` beside these two fields to make a
  // whole Mail. The condition keeps 'signup' and 'recovery' as keys and turns other types into
  // 'change', so a new code type gets that subject until it has its own field and a place in this
  // condition. For the code 123456 the English text is '123456 is your code.', an empty line, the
  // hint and a final line break. The minutes come from the constant in codes.ts, so the number
  // isn't repeated in the translations.
  return {
    subject: subjects[type === 'signup' || type === 'recovery' ? type : 'change'],
    text: `${sentence.replace('{{code}}', code)}\n\n${hint.replace('{{minutes}}', String(LIFE_MINUTES))}\n`,
  };
}

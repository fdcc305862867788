// All settings of Varnelle, read from environment variables. This is plain JavaScript without dependencies, because the
// start script needs the settings before packages are installed and anything is built.

/** A reason why Varnelle can't start, in a sentence that tells what to do. */
export class CannotStart extends Error {
  /** @override */
  name = 'CannotStart';
}

/**
 * @typedef {object} Setting
 * @property {string} about one line for the README
 * @property {string} default the value when the setting is absent or empty
 * @property {[what: string, fits: (value: string) => boolean]} [must] what a value has to be
 * @property {boolean} [isSecret] it may hold a password, and is never repeated
 */

/** @type {Setting['must']} */
const PORT_NUMBER = [
  'a port number from 0 to 65535',
  (value) => /^\d{1,5}$/.test(value) && Number(value) <= 65535,
];

/** @type {Setting['must']} */
const DAY = [
  'a day such as 2026-12-24',
  (value) => /^\d{4}-\d\d-\d\d$/.test(value) && new Date(value).toJSON()?.slice(0, 10) === value,
];

/** @type {Setting['must']} */
const ADDRESS = [
  'an address such as https://cards.example or a path such as /cards, without a slash at the end',
  (value) => /^(\/|https?:\/\/)[^\s?#]*[^\s?#/]$/.test(value) && URL.canParse(value, 'http://localhost'),
];

/** @type {Setting['must']} */
const PUBLISHABLE_KEY = [
  '"sb_publishable_" and 31 letters, digits or underscores',
  (value) => /^sb_publishable_\w{31}$/.test(value),
];

/** @type {Setting['must']} */
const DATABASE = [
  'an address such as postgres://user:password@host:5432/name',
  (value) => /^postgres(ql)?:\/\//.test(value) && URL.canParse(value),
];

/** @type {Setting['must']} */
const MAIL_SERVER = [
  'an address such as smtps://user:password@mail.example',
  (value) => /^smtps?:\/\/./.test(value) && URL.canParse(value),
];

/** @type {Setting['must']} */
const MAIL_ADDRESS = [
  'a mail address such as cards@varnelle.example',
  (value) => /^[^\s@<>]+@[^\s@<>]+$/.test(value),
];

/** @satisfies {Record<string, Setting>} */
export const SETTINGS = {
  PORT: { about: 'Port of the server; 0 takes any free one', default: '8081', must: PORT_NUMBER },
  HOST: {
    about: 'Address the server listens on; 0.0.0.0 lets other machines in',
    default: '127.0.0.1',
  },
  DESK_PORT: {
    about: 'Port of the desk, on this machine alone; 0 takes any free one',
    default: '0',
    must: PORT_NUMBER,
  },
  DATA: { about: 'Folder that keeps everything the server stores', default: 'data' },
  DATABASE_URL: {
    about: 'PostgreSQL database of accounts and collections; empty for one in `DATA`',
    default: '',
    must: DATABASE,
    isSecret: true,
  },
  SMTP_URL: {
    about: 'Mail server that codes go out by; empty for the desk',
    default: '',
    must: MAIL_SERVER,
    isSecret: true,
  },
  MAIL_FROM: {
    about: 'Sender of the mails; empty for the user of `SMTP_URL`',
    default: '',
    must: MAIL_ADDRESS,
  },
  VARNELLE_CERTIFICATE: {
    about: 'Certificate file (PEM); with its key the server speaks HTTPS',
    default: '',
  },
  VARNELLE_CERTIFICATE_KEY: { about: "File of the certificate's private key (PEM)", default: '' },
  VARNELLE_TODAY: {
    about: "The catalogue's today, such as 2026-12-24; empty for the real day",
    default: '',
    must: DAY,
  },
  VARNELLE_WEB_URL: {
    about: 'Where links lead that users share; empty for the server that the built app came from',
    default: '',
    must: ADDRESS,
  },
  VARNELLE_SUPPORT_EMAIL: {
    about: 'Address that users write to',
    default: 'support@varnelle.example',
    must: ['an e-mail address', (value) => /^[^\s@]+@[^\s@]+\.[^\s@]+$/.test(value)],
  },
  VARNELLE_BACKEND_URL: {
    about: 'Where the built app finds its backend; empty for the server it came from',
    default: '',
    must: ADDRESS,
  },
  VARNELLE_BACKEND_KEY: {
    about: "The backend's publishable key",
    default: 'sb_publishable_varnelle_backend_on_this_desk_1',
    must: PUBLISHABLE_KEY,
  },
  VARNELLE_CARDS_URL: {
    about: 'Where the built app finds the card-data service',
    default: '/stravo',
    must: ADDRESS,
  },
  VARNELLE_CARDS_KEY: {
    about: "The card-data service's publishable key",
    default: 'sb_publishable_varnelle_card_data_on_this_desk',
    must: PUBLISHABLE_KEY,
  },
  VARNELLE_CARDS_DELTA_URL: {
    about: "Where the built app asks for the catalogue's changes",
    default: '/stravo/v1',
    must: ADDRESS,
  },
  VARNELLE_SALES: {
    about: '`on` builds the app with purchase prices and the log of sales',
    default: '',
    must: ['"on" or empty', (value) => value === 'on'],
  },
};

/** @typedef {Record<keyof typeof SETTINGS, string>} Settings */

/**
 * @param {Record<string, string | undefined>} environment
 * @returns {Settings}
 */
export function parseSettings(environment) {
  const unknown = Object.keys(environment).find(
    (name) => name.startsWith('VARNELLE_') && !(name in SETTINGS),
  );
  if (unknown) {
    throw new CannotStart(`There is no setting ${unknown}; there are ${Object.keys(SETTINGS).join(', ')}.`);
  }
  if (!environment.VARNELLE_CERTIFICATE !== !environment.VARNELLE_CERTIFICATE_KEY) {
    throw new CannotStart('VARNELLE_CERTIFICATE and VARNELLE_CERTIFICATE_KEY need each other.');
  }
  const settings = Object.entries(/** @type {Record<string, Setting>} */ (SETTINGS)).map(
    ([name, setting]) => {
      const value = environment[name]?.trim() || setting.default;
      if (value !== '' && setting.must && !setting.must[1](value)) {
        const given = setting.isSecret ? '' : `, not "${value}"`;
        throw new CannotStart(`${name} must be ${setting.must[0]}${given}.`);
      }
      return [name, value];
    },
  );
  return Object.fromEntries(settings);
}

/** Reads the settings of this process. An invalid one ends the process with an explanation. */
export function readSettings() {
  try {
    return parseSettings(process.env);
  } catch (error) {
    if (!(error instanceof CannotStart)) throw error;
    console.error(error.message);
    process.exit(1);
  }
}

/**
 * Ends the process if it was given an argument: otherwise somebody who passes a port would hardly notice that it is
 * ignored.
 */
export function refuseArguments() {
  const [argument] = process.argv.slice(2);
  if (argument === undefined) return;
  const names = Object.keys(SETTINGS).join(', ');
  console.error(`"${argument}" changes nothing: Varnelle's settings are environment variables, ${names}.`);
  process.exit(1);
}

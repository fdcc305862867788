/** Everyone who has drawn for the catalogue, the most prolific first. All are invented. */
import { POPULAR_ARTISTS } from '@formats/artists';

const GIVEN =
  'Asuka Daichi Fumie Goro Hinata Itsuki Jun Kaho Leif Marta Naoki Olga Pilar Quentin Reiko Saburo Teodor Umeko Vera ' +
  'Wataru Ximena Yoshino Zoltan Chihiro Elin Masaki Noor Sakura Tadeo Yuna';
const FAMILY =
  'Amanogawa Brandvold Cheminel Dobrescu Enokida Fairweather Genkawa Hoshimiya Isshiki Jankowiak Kagerou Lantier ' +
  'Mizukoshi Nakatsuru Okonedo Pellicer Quarnström Rokkaku Sunagawa Tachikaze Uehira Vantongeren Wakamiya Yatsuhashi';

const given = GIVEN.split(' ');
const family = FAMILY.split(' ');

export const ARTISTS: string[] = [
  ...new Set(Object.values(POPULAR_ARTISTS).flat()),
  ...Array.from({ length: 150 }, (_, index) =>
    // Steps without a common divisor with the lists' lengths: no name comes twice.
    [given[(index * 7) % given.length], family[(index * 5 + Math.floor(index / 120)) % family.length]].join(
      ' ',
    ),
  ),
];

/**
 * The illustrators whose cards people look for most, by category. The catalogue's cards bear these very names, so
 * that a search for one finds them. All are invented.
 */
import type { CategoryId } from './cardData.ts';

const list = (names: string) => names.split(', ');

export const POPULAR_ARTISTS: Record<CategoryId, string[]> = {
  3: list(
    'Haruka Minetani, Tomas Hellwig, KAEDA, Yuki Sorano, Inés Valcárcel, Ryo Takemori, inkwell, Anneke Vos, ' +
      'Shun Akagawa, Mei Hayashibara, Jonah Quill, Sora Kitamine, Otto Lindqvist, MOCHIZU, Rina Fujisaka, ' +
      'Dario Benvenga, Nao Shirase, Priya Ranganath, Kenta Urashima',
  ),
  85: list(
    'Haruka Minetani, Yuki Sorano, KAEDA, Ryo Takemori, Mei Hayashibara, Shun Akagawa, MOCHIZU, inkwell, ' +
      'Sora Kitamine, Rina Fujisaka, Nao Shirase, Kenta Urashima, Tomas Hellwig, Aoi Tsukigata, Emi Kurohane',
  ),
  1001: list(
    'Haruka Minetani, KAEDA, Yuki Sorano, Ryo Takemori, MOCHIZU, Mei Hayashibara, inkwell, Shun Akagawa, ' +
      'Aoi Tsukigata, Rina Fujisaka, Sora Kitamine, Tomas Hellwig, Emi Kurohane',
  ),
};

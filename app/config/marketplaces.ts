/** Where TCGplayer keeps the pictures of its products, in several sizes each. */
export const TCGPLAYER_PICTURE_HOST = 'tcgplayer-cdn.tcgplayer.com';

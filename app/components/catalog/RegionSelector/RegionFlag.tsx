/*
 * Draws a region's flag as a square SVG of 26 by 26 units, scaled to the size asked for. Each flag
 * is a component that returns bare shapes, which RegionFlag looks up in FLAGS and puts inside the
 * shared svg element. Later shapes cover earlier ones, so their order matters.
 */
import type { ComponentType } from 'react';
import { deviceLocales } from '@platform/locale';
import type { Region } from '@app/lib/catalog/regions';
import styles from './RegionSelector.module.css';

/**
 * A five-pointed star around the origin whose tips are 1 unit away, so scale gives its radius and
 * translate its centre.
 */
const STAR = 'M0-1 .225-.309.951-.309.363.118.588.809 0 .382-.588.809-.363.118-.951-.309-.225-.309z';

const Japan = () => (
  <>
    <path fill="#fff" d="M0 0h26v26H0z" />
    <circle cx="13" cy="13" r="6.5" fill="#bc002d" />
  </>
);

/**
 * The big star has a radius of 4.6. Of the four small ones, the first and last (place 0 and 3)
 * leave no remainder by 3 and stand at x 16.5, the middle two at 19, which makes an arc.
 */
const China = () => (
  <>
    <path fill="#de2910" d="M0 0h26v26H0z" />
    <g fill="#ffde00">
      <path d={STAR} transform="translate(9.5 12.5) scale(4.6)" />
      {[7, 10.5, 14.5, 18].map((y, place) => (
        <path key={y} d={STAR} transform={`translate(${place % 3 ? 19 : 16.5} ${y}) scale(1.5)`} />
      ))}
    </g>
  </>
);

/**
 * Seven lines, 2 wide and centred on y 1, 5 and so on to 25, fill 0 to 2, 4 to 6, up to 24 to 26.
 * The blue square comes after them to cover their left ends.
 */
const America = () => (
  <>
    <path fill="#fff" d="M0 0h26v26H0z" />
    <path stroke="#b22234" strokeWidth="2" d="M0 1h26M0 5h26M0 9h26M0 13h26M0 17h26M0 21h26M0 25h26" />
    <path fill="#3c3b6e" d="M0 0h14v14H0z" />
    <g fill="#fff">
      {[5, 9, 12].flatMap((x) =>
        [4.5, 8, 11.5].map((y) => <circle key={`${x}/${y}`} cx={x} cy={y} r="0.9" />),
      )}
    </g>
  </>
);

/**
 * White goes under red each time: 5 under 2 leaves an edge of 1.5 on both sides of the diagonals.
 * The upright cross comes last, to cover their middle.
 */
const Britain = () => (
  <>
    <path fill="#012169" d="M0 0h26v26H0z" />
    <path stroke="#fff" strokeWidth="5" d="m0 0 26 26M26 0 0 26" />
    <path stroke="#c8102e" strokeWidth="2" d="m0 0 26 26M26 0 0 26" />
    <path stroke="#fff" strokeWidth="8" d="M13 0v26M0 13h26" />
    <path stroke="#c8102e" strokeWidth="4.6" d="M13 0v26M0 13h26" />
  </>
);

/**
 * Worked out once, when the module loads. One US locale anywhere in the device's list is enough,
 * even if it isn't the first.
 */
const isAmerican = deviceLocales().some(({ region }) => region === 'US');

const FLAGS: Readonly<Record<Region, ComponentType>> = {
  // People know the English cards by their own country's flag.
  en: isAmerican ? America : Britain,
  jp: Japan,
  zh: China,
};

/** Drawn, since many devices have no flags among their letters. */
export function RegionFlag({ region, size }: { region: Region; size: number }) {
  const Flag = FLAGS[region];
  return (
    <svg viewBox="0 0 26 26" width={size} height={size} className={styles.flag} aria-hidden>
      <Flag />
    </svg>
  );
}

import { useLayoutEffect, useRef } from 'react';
import type { Quad } from '@platform/vision';
import { roundedPath, VIEWFINDER_STROKE, type ViewfinderController } from '@app/components/camera/Viewfinder';
import { BINDER_MATCHED_COLOR } from '@app/config/scannerSettings';
import type { BinderOutlinesController } from './binderOutlines';

const CORNER = 6;

const LOOK = { fill: 'none', strokeWidth: VIEWFINDER_STROKE, strokeLinejoin: 'round' } as const;

/** Drawn inside the viewfinder. */
export function BinderOutlines({ controller }: { controller: BinderOutlinesController }) {
  const matched = useRef<SVGPathElement>(null);
  const unmatched = useRef<SVGPathElement>(null);
  useLayoutEffect(() => {
    const draw = () => {
      const { value } = controller.result;
      matched.current!.setAttribute('d', pathOf(value.matched));
      unmatched.current!.setAttribute('d', pathOf(value.unmatched));
    };
    draw();
    return controller.result.watch(draw);
  }, [controller]);
  return (
    <>
      {controller.outlines.map((outline, at) => (
        <Outline key={at} outline={outline} />
      ))}
      <path ref={matched} {...LOOK} stroke={BINDER_MATCHED_COLOR} />
      <path ref={unmatched} {...LOOK} stroke="red" />
    </>
  );
}

const pathOf = (polygons: readonly Quad[]) =>
  polygons.map((polygon) => roundedPath(polygon, CORNER)).join('');

function Outline({ outline: { shape, strokeColor } }: { outline: ViewfinderController }) {
  const path = useRef<SVGPathElement>(null);
  useLayoutEffect(() => {
    const draw = () => path.current!.setAttribute('d', roundedPath(shape.value.corners, shape.value.radius));
    const colour = () => (path.current!.style.stroke = strokeColor.value);
    draw();
    colour();
    const stops = [shape.watch(draw), strokeColor.watch(colour)];
    return () => stops.forEach((stop) => stop());
  }, [shape, strokeColor]);
  return <path ref={path} {...LOOK} />;
}

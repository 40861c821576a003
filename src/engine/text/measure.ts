import { cssFont } from './fonts';

let context: CanvasRenderingContext2D | null | undefined;
let font = '';

/** Width of one piece of text. Without a canvas (tests, server) letters count half a square, Chinese a whole one. */
export function measureText(text: string, family: string | undefined, size: number, weight: number): number {
  if (context === undefined) {
    context = typeof document === 'undefined' ? null : document.createElement('canvas').getContext('2d');
  }
  if (!context) return [...text].reduce((sum, char) => sum + (char.charCodeAt(0) > 255 ? size : size / 2), 0);
  const css = cssFont(family, size, weight);
  if (css !== font) context.font = font = css;
  return context.measureText(text).width;
}

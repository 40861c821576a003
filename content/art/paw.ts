import { draw, svgImage } from './svg';

/** Emblem of the kingdom, 15 px wide and centred on the origin. */
export const PAW = `
  <ellipse cy="3.6" rx="5.2" ry="4.3"/>
  <ellipse cx="-6.2" cy="-1.8" rx="2" ry="2.7" transform="rotate(-22 -6.2 -1.8)"/>
  <ellipse cx="-2.2" cy="-5" rx="2.1" ry="2.9"/>
  <ellipse cx="2.5" cy="-5" rx="2.1" ry="2.9"/>
  <ellipse cx="6.3" cy="-1.8" rx="2" ry="2.7" transform="rotate(22 6.3 -1.8)"/>`;

/** Paw prints scattered over an area. */
function pawPrints(width: number, height: number, step: number, color: string, opacity: number): string {
  let prints = '';
  for (let row = 0, y = step / 2; y < height + step; y += step, row++) {
    for (let x = (row % 2) * step + step / 2; x < width + step; x += 2 * step) {
      const size = step / 32;
      prints += `<g transform="translate(${x} ${y}) rotate(${row % 2 ? 16 : -18}) scale(${size})">${PAW}</g>`;
    }
  }
  return `<g fill="${color}" opacity="${opacity}">${prints}</g>`;
}

/** Background of full-screen menus, as high as the tallest phone. */
export function menuWallpaper(): ReturnType<typeof svgImage> {
  const [width, height] = [640, 1472];
  const body = draw((defs) => {
    const skyGradient = defs.radialGradient(
      [
        [0, '#8fb4ff'],
        [0.4, '#5f74e0'],
        [1, '#3a3aa0'],
      ],
      { center: [0.5, 0], radius: 1 },
    );
    return `<rect width="${width}" height="${height}" fill="${skyGradient}"/>${pawPrints(width, height, 72, '#ffffff', 0.05)}`;
  });
  return svgImage(width, height, body, { pixelRatio: 1.25 });
}

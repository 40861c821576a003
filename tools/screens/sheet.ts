// Creates contact sheets: several labelled screenshots in one image.

import sharp from 'sharp';

export interface Screenshot {
  name: string;
  file: string;
}

const COLUMNS = 4;
const WIDTH = 400;
const LABEL_HEIGHT = 26;
const GAP = 6;

export async function writeContactSheet(
  screenshots: Screenshot[],
  sheetFile: string,
  columns = COLUMNS,
): Promise<void> {
  const cells = await Promise.all(
    screenshots.map(async ({ name, file }) => {
      const { data, info } = await sharp(file).resize({ width: WIDTH }).toBuffer({ resolveWithObject: true });
      const label = `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${LABEL_HEIGHT}"><text x="4" y="19" font-family="sans-serif" font-size="17" fill="white">${name}</text></svg>`;
      return { data, height: info.height, label: Buffer.from(label) };
    }),
  );
  const rowHeight = Math.max(...cells.map((cell) => cell.height)) + LABEL_HEIGHT;
  const columnCount = Math.min(columns, screenshots.length);
  const rowCount = Math.ceil(screenshots.length / columns);
  await sharp({
    create: {
      width: columnCount * (WIDTH + GAP) + GAP,
      height: rowCount * (rowHeight + GAP) + GAP,
      channels: 3,
      background: '#333',
    },
  })
    .composite(
      cells.flatMap(({ data, label }, i) => {
        const left = GAP + (i % columns) * (WIDTH + GAP);
        const top = GAP + Math.floor(i / columns) * (rowHeight + GAP);
        return [
          { input: label, left, top },
          { input: data, left, top: top + LABEL_HEIGHT },
        ];
      }),
    )
    .png()
    .toFile(sheetFile);
}

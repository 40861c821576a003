// Text format of texture atlases: the name of an image file, then a line "name x y width height" for each region, in
// pixels, such as "fox-head 1 2 30 40". Every file name has a line break before and after it.

export interface AtlasPage {
  /** Image file in the folder of the text file. */
  file: string;
  regions: Record<string, [x: number, y: number, width: number, height: number]>;
}

export function writeAtlasText(pages: AtlasPage[]): string {
  const lines = pages.flatMap(({ file, regions }) => [
    file,
    ...Object.entries(regions).map(([name, rect]) => `${name} ${rect.join(' ')}`),
  ]);
  return `\n${lines.join('\n')}\n`;
}

export function readAtlasText(text: string): AtlasPage[] {
  const pages: AtlasPage[] = [];
  for (const line of text.split(/\r?\n/)) {
    const region = /^(\S+) (\d+) (\d+) (\d+) (\d+)$/.exec(line);
    if (region) {
      const [x, y, width, height] = region.slice(2).map(Number);
      const page = pages.at(-1);
      if (page) page.regions[region[1]] = [x, y, width, height];
    } else if (/\.(png|webp)$/.test(line)) pages.push({ file: line, regions: {} });
  }
  return pages;
}

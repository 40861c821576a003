// Text colours for qualities 1 to 6 on dark backgrounds.

const QUALITY_COLORS = ['#D3D3D3', '#46FF4A', '#46D1FF', '#C677FE', '#FFDF4A', '#FF3333'];

function getColorByQuality(quality: number, asText: true): string | undefined;
function getColorByQuality(quality: number, asText?: false): number | undefined;
function getColorByQuality(quality: number, asText = false): string | number | undefined {
  const text = QUALITY_COLORS[quality - 1];
  return asText || !text ? text : Number.parseInt(text.slice(1), 16);
}
export const ColorConstUtils = { getColorByQuality };

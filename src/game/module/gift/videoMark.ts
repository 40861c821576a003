import type { C_ButtonP10 } from '../../ui/Common';

const EDGE = 14;

/** A claim that costs a video shows a film; the word of a free one stands in the middle. */
export function markVideo(button: C_ButtonP10, video: boolean): void {
  const title = button.getChild('title')!;
  button.img_ad.visible = video;
  title.x = video ? button.width - EDGE - title.width : (button.width - title.width) / 2;
}

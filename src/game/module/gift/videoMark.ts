import type { UIComponent } from '../../../engine/ui/uiComponent';

const EDGE = 14;

/** A claim that costs a video shows a film; the word of a free one stands in the middle. */
export function markVideo(button: UIComponent, video: boolean): void {
  const title = button.getChild('title')!;
  button.getChild('img_ad')!.visible = video;
  title.x = video ? button.width - EDGE - title.width : (button.width - title.width) / 2;
}

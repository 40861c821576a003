// Chat emojis, by their IDs in the table.

import { chatEmotionsSetting } from '../../tables/texts';
import { emoji } from '../icons';
import { svgImage, transform } from '../svg';

export const EMOJI_NAMES = [
  'grinning-face',
  'face-with-tears-of-joy',
  'winking-face',
  'smiling-face-with-heart-eyes',
  'smiling-face-with-sunglasses',
  'thinking-face',
  'loudly-crying-face',
  'angry-face',
  'sleeping-face',
  'face-screaming-in-fear',
  'partying-face',
  'hugging-face',
  'thumbs-up',
  'clapping-hands',
  'folded-hands',
  'waving-hand',
  'red-heart',
  'fire',
  'crossed-swords',
  'shield',
  'trophy',
  'beer-mug',
  'wrapped-gift',
  'skull',
] as const;

export default chatEmotionsSetting.map(({ emotionsRes }, i) =>
  svgImage(100, 100, transform(emoji(EMOJI_NAMES[i], 88), { x: 50, y: 50 }), {
    file: `img/emotion/${emotionsRes}.png`,
  }),
);

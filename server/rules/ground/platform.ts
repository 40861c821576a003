// What only a publishing platform could vouch for: that money was paid, or a video watched to its end.

import { refuse } from '../../net/rules';
import type { Turn } from '../../net/turn';
import { isOpen } from '../../settings';

/** Who plays on the own machine is believed, strangers are not. */
export function requirePlatform({ world }: Turn): void {
  if (isOpen(world.settings)) refuse('no platform vouches for it');
}

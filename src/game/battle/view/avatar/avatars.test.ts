import { afterEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../../../base/report';
import { AssetFactory } from './avatars';

afterEach(() => {
  vi.unstubAllGlobals();
  setErrorSink(null);
});

it('whoever waits for the end of a clip gets it, also when the files are missing', async () => {
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }));
  const reports: string[] = [];
  setErrorSink((title) => reports.push(title));
  const avatars = [
    AssetFactory.buildSpineBoneAvatarFromPath('spn.json'),
    AssetFactory.buildMovieClipAvatarFromPath('mc.json'),
  ];
  const ended: number[] = [];
  for (const [i, avatar] of avatars.entries())
    avatar
      .getAnimator()
      .resetAnim('win')
      .setPlayCallback(() => ended.push(i))
      .play(false);
  await vi.waitFor(() => expect(reports).toHaveLength(2));
  await vi.waitFor(() => {
    for (const avatar of avatars) avatar.getAnimator().tick(16);
    expect(ended).toEqual([0, 1]);
  });
});

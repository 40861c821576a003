import { afterEach, expect, it, vi } from 'vitest';
import { setErrorSink } from '../../base/report';
import type { Skeleton } from '../../engine/anim/skeleton';
import { Node } from '../../engine/display/node';
import { AssetManager } from '../../framework/assets/assetManager';
import { AssetFactory, FGuiAvatar, SpineBoneAvatar } from './avatars';
import { MovieClipAnimator } from './movieClipAnimator';
import { RoleAvatar } from './roleAvatar';
import { SkeletonCache } from './skeletonCache';

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  setErrorSink(null);
});

it('fires the end of a clip even if its files are missing', async () => {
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
  await expect.poll(() => reports).toHaveLength(2);
  await expect
    .poll(() => {
      for (const avatar of avatars) avatar.getAnimator().tick(16);
      return ended;
    })
    .toEqual([0, 1]);
});

it('retries files of a character that were missing at the first request', () => {
  const assets = AssetManager.instance;
  const results: boolean[] = [];
  const load = () =>
    SkeletonCache.load('late.json', 'late.atlas', (character) => void results.push(character !== null));
  assets.cacheAsset('late.atlas', 'text', '');
  assets.cacheAsset('late.json', 'json', null);
  load();
  assets.cacheAsset('late.json', 'json', { bones: [], slots: [], skins: { default: {} }, clips: {} });
  load();
  expect(results).toEqual([false, true]);
});

it('evicts the longest unused characters when their textures exceed the cache limit', () => {
  vi.useFakeTimers();
  const assets = AssetManager.instance;
  const loadSkeleton = (name: string): Skeleton => {
    assets.cacheAsset(`${name}.atlas`, 'text', `${name}.png\nsize: 8,8\n`);
    assets.cacheAsset(`${name}.png`, 'image', { source: { pixelWidth: 512, pixelHeight: 512 } });
    assets.cacheAsset(`${name}.json`, 'json', { bones: [], slots: [], skins: { default: {} }, clips: {} });
    let loaded: Skeleton | null = null;
    SkeletonCache.load(`${name}.json`, `${name}.atlas`, (skeleton) => {
      loaded = skeleton;
    });
    return loaded!;
  };
  const names = Array.from({ length: 45 }, (_, i) => `kind${i}`);
  const [first, ...others] = names.map(loadSkeleton);
  for (const skeleton of others) {
    vi.advanceTimersByTime(1000);
    SkeletonCache.release(skeleton);
  }
  const cached = names.filter((name) => assets.isAssetLoaded(`${name}.png`));
  expect(cached.length).toBeOneOf([39, 40]);
  expect(cached).toEqual(['kind0', ...names.slice(1 - cached.length)]);
  expect(loadSkeleton('kind0')).toBe(first);
});

it('replacing the character of a role keeps its layers and their children', () => {
  const [first, second] = [new SpineBoneAvatar(), new FGuiAvatar('own.png')];
  const role = new RoleAvatar(['layer_role', 'layer_aboveRole'], first);
  const [mark, bar] = [new Node(), new Node()];
  role.addChildToLayer('layer_role', mark as never);
  role.addChildToLayer('layer_aboveRole', bar as never);
  role.initLayers(['layer_other']);
  // Awakened heroes are larger.
  first.getContainer().scaleY = 1.2;
  role.setupAvatar(second);
  expect(second.getContainer().scaleY).toBe(1.2);
  expect([first.hasDisposed(), role.hasDisposed(), role.getAnimator()]).toEqual([
    true,
    false,
    second.getAnimator(),
  ]);
  expect([role.getLayer('layer_other'), mark.parent]).toEqual([undefined, second.getContainer()]);
  const { children } = role.getContainer();
  expect(children.indexOf(second.getContainer())).toBeLessThan(children.indexOf(bar.parent!));

  const ended = vi.fn();
  role.getAnimator().play();
  expect(role.getAnimator().animName).toBe('idle');
  role.fadeInAnim('run', 50, false, null, 2, ended, role);
  expect([role.curAnim, role.getPlaySpeed(), role.getAnimator().playSpeed]).toEqual(['run', 2, 1]);
  role.playAnim('run', true, 0, 3);
  expect([role.getPlaySpeed(), role.getAnimator().playSpeed]).toEqual([3, 3]);
});

it('rejects all clips of an atlas if one of them exists already', () => {
  const reports: string[] = [];
  setErrorSink((title) => reports.push(title));
  const animator = new MovieClipAnimator();
  const clip = (atlasPath: string) => ({ atlasPath, frames: [{ texName: 'a' }], frameRate: 10 });
  animator.addClips({ run: clip('one'), jump: clip('one') });
  animator.addClips({ run: clip('two'), fall: clip('two'), sit: clip('three') });
  animator.addClip('one', { lie: clip('one') });
  expect(reports).toEqual(['mc anim existed!run', 'mc atlasPath existed!one']);
  const lengths = ['jump', 'fall', 'sit', 'lie'].map((name) => animator.resetAnim(name).totalTime);
  expect(lengths).toEqual([100, 0, 100, 0]);
});

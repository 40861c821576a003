// Background of the battlefield, shaking of the view, skill sounds and music.

import type { AppEvent } from '../../../base/events';
import { SkillType } from '../../../battle/define/info/roleRecord';
import { FIELD_SHAKE_TYPE, type SkillSound } from '../../../battle/define/viewRequests';
import type { SkillEvent } from '../../../battle/model/skillModel';
import { LayerManager } from '../../../framework/panels/layerManager';
import { MusicConst } from '../../../framework/sounds/musicConst';
import type { SoundChannel } from '../../../framework/sounds/soundManager';
import { BattleMapComp } from '../../ui/BattleCore';
import { BattleViewPlugin } from '../viewPlugin';
import { battleSoundLimiter } from './soundLimiter';

/** Shows the background of the level. */
export class SceneShowBgPlugin extends BattleViewPlugin {
  override onActive(): void {
    super.onActive();
    const { bgPath, pathHandler } = this.getEnterParam();
    const background = bgPath ? BattleMapComp.createInstance() : null;
    if (!background) return;
    background.loader_map.url = pathHandler ? pathHandler(bgPath!) : bgPath!;
    this.ui.addUIView('belowScene', background.displayObject);
    this.ui.setBattleMap(background);
  }
}

/** Positions of the view in px while it shakes, one per view tick. */
const SHAKE_OFFSETS: readonly (readonly [number, number])[] = [
  [0, 0],
  [-7, 47],
  [18, -15],
  [21, -53],
  [-10, -8],
  [0, -7],
  [19, 47],
  [-30, -36],
  [0, 0],
  [-4, 45],
  [12, 63],
  [-15, -5],
  [16, 23],
  [-6, 16],
  [-20, 60],
  [28, -14],
  [-22, -14],
  [24, 16],
  [-20, 2],
  [16, -8],
  [4, 0],
  [0, 0],
];

/** Movement of the background while the view shakes, as a fraction of the view's. */
const BACKGROUND_PARALLAX = 0.5;
/** Enlargement of the background while the view shakes, which hides its edges. */
const BACKGROUND_OVERSCAN = 0.07;

/** Shakes the whole screen. `BattlefieldShakePlugin` shakes only the battlefield. */
export class BattleViewShakePlugin extends BattleViewPlugin {
  private _frame = SHAKE_OFFSETS.length;

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('UE_shakeSceneEffect', this.onShake, this);
    this.dispatcher[method]('CE_viewTickEvent', this.onViewTick, this);
  }
  private onShake({ data }: AppEvent<{ shakeType?: number }>): void {
    if (data.shakeType !== FIELD_SHAKE_TYPE) this._frame = 0;
  }
  private onViewTick(): void {
    if (this._frame >= SHAKE_OFFSETS.length) return;
    const isLastFrame = this._frame === SHAKE_OFFSETS.length - 1;
    const root = this.ui.getRootUI();
    [root.x, root.y] = SHAKE_OFFSETS[this._frame++];
    this.coverEdges(root.x, root.y, isLastFrame ? 0 : BACKGROUND_OVERSCAN);
  }
  /** Moves the background less than the view and enlarges it, so that no gaps appear at the edges. */
  private coverEdges(x: number, y: number, extraScale: number): void {
    const background = this.ui.getBattleMap()?.displayObject;
    if (!background) return;
    const { logicWidth, logicHeight } = LayerManager.instance;
    background.scaleX = background.scaleY = 1 + extraScale;
    // The background moves together with the view, so take back a part of the movement.
    background.x = (BACKGROUND_PARALLAX - 1) * x - (extraScale / 2) * logicWidth;
    background.y = (BACKGROUND_PARALLAX - 1) * y - (extraScale / 2) * logicHeight;
  }
}

/** Number of earlier sounds that continue when a new one starts. */
const MAX_OLDER_SOUNDS = 7;

/** Plays the sounds of skills, but only for the player's camp. */
export class BattleSkillSoundEffectPlugin extends BattleViewPlugin {
  /** All audible sounds, the oldest first. */
  private _channels: SoundChannel[] = [];
  /** Last sound of each skill and file, so that the skill can stop it. */
  private readonly _channelsByKey = new Map<string, SoundChannel>();

  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('SE_roleSkillSoundPlayStop', this.onSound, this);
  }
  private onSound({ data }: AppEvent<SkillSound>): void {
    const { sourceRole, skillInfo, soundPath, isStop } = data;
    const info = sourceRole?.getInfo();
    const key = `${info?.id}_${skillInfo?.skillId}_${soundPath}`;
    this.cleanUp();
    if (isStop) {
      this._channelsByKey.get(key)?.dispose();
      this._channelsByKey.delete(key);
      return;
    }
    // Only the player's own skills are audible.
    if (!info?.isSelfCamp) return;
    const channel = battleSoundLimiter.play(soundPath);
    if (!channel) return;
    this._channelsByKey.set(key, channel);
    this._channels.push(channel);
  }
  /** Removes ended sounds, and stops the oldest ones beyond `MAX_OLDER_SOUNDS`. */
  private cleanUp(): void {
    this._channels = this._channels.filter((channel) => !channel.hasDisposed());
    while (this._channels.length > MAX_OLDER_SOUNDS) this._channels.shift()!.dispose();
    for (const [key, channel] of this._channelsByKey)
      if (channel.hasDisposed()) this._channelsByKey.delete(key);
  }
  override dispose(): void {
    for (const channel of this._channels) channel.dispose();
    this._channels = [];
    this._channelsByKey.clear();
    super.dispose();
  }
}

/** Resets the animation speed of a role after a basic attack, which may have increased it. */
export class BattleRolePlaySkillSpeedPlugin extends BattleViewPlugin {
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('SE_roleSkillBroken', this.onSkillEnd, this);
    this.dispatcher[method]('SE_roleSkillFinish', this.onSkillEnd, this);
  }
  private onSkillEnd({ data }: AppEvent<SkillEvent>): void {
    const { sourceRoleId, skillInfo } = data;
    if (skillInfo.skillType !== SkillType.basicAttack) return;
    const animator = this._roleModel.getAliveRoleById(sourceRoleId)?.getAvatarProxy()?.getAnimator();
    if (animator) animator.playSpeed = 1;
  }
}

const BATTLE_MUSIC = 'bgbattle';
const LOBBY_MUSIC = 'bglobby';
/** Fraction of the music's volume that remains during the fanfare. */
const DUCKED_VOLUME = 0.2;

/** Plays the music of the battle. */
export class BattleBgmPlugin extends BattleViewPlugin {
  override onActive(): void {
    super.onActive();
    // `isBack`: the battle starts in the background.
    if (!this.getEnterParam().isBack) this.play(BATTLE_MUSIC);
  }
  protected override setListeners(_isOn: boolean, method: 'on' | 'off'): void {
    this.dispatcher[method]('UE_enterBackground', this.onBackground, this);
    this.dispatcher[method]('BRE_notifyBattleEnd', this.onEnd, this);
  }
  /** Lowers the volume of the music, because the fanfare is in another key. */
  private onEnd(): void {
    MusicConst.fadeMusic(DUCKED_VOLUME);
  }
  private onBackground({ data: { isBack: isInBackground } }: AppEvent<{ isBack: boolean }>): void {
    this.play(isInBackground ? LOBBY_MUSIC : BATTLE_MUSIC);
  }
  private play(name: string): void {
    MusicConst.updateBgPath(name);
    MusicConst.playMusic(name);
  }
  override dispose(): void {
    if (!this.hasDisposed() && !this.getEnterParam().isBack) this.play(LOBBY_MUSIC);
    super.dispose();
  }
}

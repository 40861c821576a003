// The centre of the first lobby page: the team in front of the castle, and a talking guest.

import { EnterFrameDispatcher } from '../../../base/enterFrameDispatcher';
import type { AppEvent } from '../../../base/events';
import type { IFrameListener } from '../../../base/frameListener';
import { TeamMaxHeroNum } from '../../../data/careers';
import { BartenderData } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import { rowsOf } from '../../../data/tables';
import { MusicConst } from '../../../framework/sounds/musicConst';
import type { SoundChannel } from '../../../framework/sounds/soundManager';
import { Tween } from '../../../framework/utils/tween';
import { ModuleEvent } from '../../../projectCore/modules/baseModuleMgr';
import type { ListenerMethod } from '../../../projectCore/ui/gComponentCntlr';
import { AnimAvatarWrapper } from '../../comp/animAvatarWrapper';
import { ComponentCntlr, getNumberedChildren, withCntlr } from '../../comp/componentCntlr';
import { HeroCharacter, ORIGINAL_SIZE } from '../../comp/heroCharacter';
import { GameModuleMgr } from '../../registry/gameModuleMgr';
import { serviceOf } from '../../registry/serviceMgr';
import type { UserHeroMaterial } from '../../services/hero/userHeroMaterial';
import { type LobbyHeroComp as HeroComp, LobbyHeroComp, LobbyMiddleComp } from '../../ui/Challenge';
import { ImagePathUtils } from '../../utils/imagePathUtils';

/** A hero of the team. `_data` is null for an empty slot. */
class TeamHeroCntlr extends ComponentCntlr<HeroComp, UserHeroMaterial | null> {
  private _character!: HeroCharacter;

  protected override onInited(): void {
    this._ui.ver.selectedState = 'new';
    this._ui.img_s.visible = false;
    this._character = new HeroCharacter(this._ui.gp_hero, ORIGINAL_SIZE);
    this._ui.onClick(() => {
      if (this._data) GameModuleMgr.me.openModule(FeatureId.HeroStarUpgrade, this._data);
    });
  }
  protected override onRefresh(): void {
    this._ui.img_s.visible = this._data?.isSpecial ?? false;
    this._character.showAvatar(this._data?.avatarPath ?? '');
  }
  protected override onDispose(): void {
    this._character.clear();
  }
}
export class M_LobbyHeroComp extends withCntlr(LobbyHeroComp, TeamHeroCntlr) {}

/** Time for which a line is visible, and pause before the next one. */
const BUBBLE_TOGGLE_MS = 10_000;
const FADE_MS = 1000;
const FIRST_GUEST_ID = 1;

/** Returns the suffix of a guest's animations, which depends on the friendship level. */
function getAnimSuffix(guestId: number): string {
  if (guestId === FIRST_GUEST_ID) return ''; // The first guest has no friendship levels.
  // Guests are bartenders in the service, and attendants in the table.
  const level = serviceOf('BartenderService').getBartenderCfgById(guestId)?.level ?? 1;
  return BartenderData.getChessAttentantLvUpCfg(guestId, level)?.avatarChange ?? '';
}

/** Shows the team and the guest. `_data` is the selected level. Each range of levels has its own guest. */
class TeamAndGuestCntlr extends ComponentCntlr<LobbyMiddleComp, number> implements IFrameListener {
  private _guestId = -1;
  private _lines: string[] = [];
  private _sounds: string[] = [];
  private _animSuffix = '';
  private _bubbleElapsedMs = 0;
  private _lineIndex = 0;
  private _isBubbleVisible = false;
  /** True while another screen covers the lobby, and the guest must be silent. */
  private _isCovered = false;
  /** True once the player has reached the level from which guests talk aloud. */
  private _isVoiceUnlocked = false;
  private _guest: AnimAvatarWrapper | null = null;
  private _voice: SoundChannel | null = null;

  private get heroComps(): HeroComp[] {
    return getNumberedChildren(this._ui, 'comp_hero', TeamMaxHeroNum);
  }
  protected override onInited(): void {
    this._ui.gp_dialog.alpha = 0;
    this._isVoiceUnlocked = serviceOf('ModuleOpenService').checkCondEnough(
      rowsOf('initializeSetting')[0].talkOpen,
    );
  }
  protected override setListeners(isOn: boolean, method: ListenerMethod): void {
    GameModuleMgr.me[method](ModuleEvent.OPEN, this.onModuleOpen, this);
    GameModuleMgr.me[method](ModuleEvent.CLOSE, this.onModuleClose, this);
    serviceOf('BartenderService')[method]('BARTENDER_UPDATA_INFO', this.onGuestChanged, this);
    if (isOn) EnterFrameDispatcher.instance.on(this);
    else EnterFrameDispatcher.instance.off(this);
  }

  protected override onRefresh(): void {
    const heroes = serviceOf('HeroService');
    const team = heroes.getUpHeroList(heroes.serverFormationId);
    this.heroComps.forEach((comp, i) => {
      M_LobbyHeroComp.of(comp).refresh(team[i] ?? null);
    });
    const guest = BartenderData.getBartenderCfgByLv(this._data);
    if (!guest || guest.id === this._guestId) return;
    this._guestId = guest.id;
    this.loadGuest(/* isNewGuest */ true);
  }

  // ---- The guest.

  /** Updates the guest, whose friendship level may have changed its appearance. */
  private onGuestChanged(): void {
    this.loadGuest(/* isNewGuest */ false);
  }
  private loadGuest(isNewGuest: boolean): void {
    const guest = BartenderData.getBartenderCfgById(this._guestId);
    if (!guest) return;
    this._lines = guest.text.split('#');
    this._sounds = guest.textSonud.split('#');
    const animSuffix = getAnimSuffix(guest.id);
    const hasChanged = isNewGuest || animSuffix !== this._animSuffix;
    this._animSuffix = animSuffix;
    if (hasChanged) this.buildGuest(guest.ani);
  }
  private buildGuest(characterName: string): void {
    this._guest?.destroy();
    const path = ImagePathUtils.getAniSpinePath(characterName);
    this._guest = new AnimAvatarWrapper().setAnimAvatar('spn', path);
    this._guest.loopAnim(`idle${this._animSuffix}`);
    this._ui.gp_role.displayObject.addChild(this._guest);
    this.showNextLine();
  }

  onEnterFrame(elapsed: number): void {
    this._bubbleElapsedMs += elapsed;
    if (this._bubbleElapsedMs < BUBBLE_TOGGLE_MS || this._lines.length === 0) return;
    this._bubbleElapsedMs = 0;
    if (this._isBubbleVisible) this.setBubbleVisible(false);
    else this.showNextLine();
  }
  /** Returns the index of a random line. Repeats the last one only if the guest has no other. */
  private chooseLineIndex(): number {
    const count = this._lines.length;
    if (count < 2) return 0;
    const index = Math.floor(Math.random() * (count - 1));
    // Skips the current line.
    return index < this._lineIndex ? index : index + 1;
  }
  private showNextLine(): void {
    this._lineIndex = this.chooseLineIndex();
    this._ui.gp_dialog.lb_tips.text = this._lines[this._lineIndex];
    // The text waits until its voice can be heard. `onEnterFrame` has already restarted the timer.
    if (this._isVoiceUnlocked && this._isCovered) return;
    if (this._isVoiceUnlocked) this.speak();
    this.setBubbleVisible(true);
  }
  private speak(): void {
    this.stopVoice();
    const sound = this._sounds[this._lineIndex];
    if (sound) this._voice = MusicConst.playSound(MusicConst.getMusicPath(sound));
    this._guest?.playOnce(`talk${this._animSuffix}`, () => this._guest?.loopAnim(`idle${this._animSuffix}`));
  }
  private setBubbleVisible(isVisible: boolean): void {
    this._bubbleElapsedMs = 0;
    this._isBubbleVisible = isVisible;
    Tween.removeTweens(this._ui.gp_dialog);
    Tween.get(this._ui.gp_dialog).to({ alpha: isVisible ? 1 : 0 }, FADE_MS);
  }
  private stopVoice(): void {
    this._voice?.dispose();
    this._voice = null;
  }

  private onModuleOpen({ data }: AppEvent<number>): void {
    if (data === FeatureId.Challenge) return;
    this.stopVoice();
    this._isCovered = true;
  }
  private onModuleClose(): void {
    this._isCovered = GameModuleMgr.me.hasOtherModule(FeatureId.Challenge);
  }
  protected override onDispose(): void {
    this.stopVoice();
    Tween.removeTweens(this._ui.gp_dialog);
    this._guest?.destroy();
  }
}
export class M_LobbyMiddleComp extends withCntlr(LobbyMiddleComp, TeamAndGuestCntlr) {}

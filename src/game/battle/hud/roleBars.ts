// Overlays of roles: camp markers under small monsters, hit point bars, and speech bubbles of bosses.

import { battleDebug } from '../../../battle/define/battleDebug';
import { ENEMY_CAMP, PLAYER_CAMP } from '../../../battle/define/camps';
import type { SceneRoleInfo } from '../../../battle/define/info/sceneRoleInfo';
import type { BattleSceneRole } from '../../../battle/define/object/battleSceneRole';
import type { Node } from '../../../engine/display/node';
import { TextNode } from '../../../engine/display/textNode';
import { UIFactory } from '../../../engine/ui/uiFactory';
import { RoleAvatar } from '../../avatar/roleAvatar';
import { ComponentCntlr, withCntlr } from '../../comp/componentCntlr';
import { BattleRoleBgComp, BattleRoleHpComp, BattleRoleTalkComp } from '../../ui/BattleCore';
import type { UIModel } from '../uiModel';
import { B_BattleUIMain } from './mainScreen';
import { RoleOverlayPlugin } from './roleOverlays';

/** Distance between the head and the bar above it. */
const BAR_GAP_PX = 2;
/** Interval between the lines of a boss, and time for which each is visible. */
const SPEECH_INTERVAL_MS = 8000;
const SPEECH_DURATION_MS = 3000;

/** Speech bubble of a boss. */
class SpeechBubbleCntlr extends ComponentCntlr<BattleRoleTalkComp> {
  private _lines: string[] = [];
  private _nextIndex = 0;
  private _nextTime = 0;
  private _hideTime = 0;

  protected override onInited(): void {
    this._ui.visible = false;
  }
  setTalkInfos(lines: string[]): void {
    this._lines = lines;
    this._nextIndex = this._nextTime = this._hideTime = 0;
    this._ui.visible = false;
  }
  /**
   * Shows the next line when it is due. Skips the last entry, which is empty because each line in the tables ends
   * with "#".
   */
  onTick(battleTime: number): void {
    if (this._nextIndex < this._lines.length - 1 && battleTime >= this._nextTime) {
      this._nextTime = battleTime + SPEECH_INTERVAL_MS;
      this._hideTime = battleTime + SPEECH_DURATION_MS;
      this._ui.visible = true;
      this._ui.txt_talk.text = this._lines[this._nextIndex++];
    }
    if (battleTime >= this._hideTime) this._ui.visible = false;
  }
}

/** Marker under a monster, which shows its camp and direction. */
class CampMarkerCntlr extends ComponentCntlr<BattleRoleBgComp> {
  private _direction = Number.NaN;

  initData(isSelf: boolean): void {
    this._ui.cntlr_camp.selectedState = isSelf ? 'own' : 'enemy';
    this._direction = Number.NaN;
  }
  update(info: SceneRoleInfo): void {
    if (info.dir === this._direction) return;
    this._direction = info.dir;
    this._ui.img_dir.rotation = info.dir;
  }
}

/** Hit point bar above a role's head. `isSelf` means the player's camp. Enemy bosses also have a speech bubble. */
class HpBarCntlr extends ComponentCntlr<BattleRoleHpComp> {
  // Displayed values, because the bar is only redrawn if they change.
  private _direction = Number.NaN;
  private _hp = -1;
  private _maxHp = -1;

  private _isSelf = true;
  private _canSpeak = false;
  private _speechBubble!: BattleRoleTalkComp;
  private _isAboveHead = false;

  protected override onInited(): void {
    this._speechBubble = this._ui.comp_talk;
    // `placeSpeechBubble` adds it again if the role can speak, which few of the hundreds of roles do.
    this._ui.removeChild(this._speechBubble);
  }
  /** Shows the speech bubble above the bar, but in a layer above the battlefield, where no damage numbers cover it. */
  placeSpeechBubble(ui: UIModel, character: Node): void {
    if (!this._canSpeak) return;
    const { displayObject: bubbleNode, x, height } = this._speechBubble;
    if (!bubbleNode.parent) ui.addUIView('aboveScene', bubbleNode);
    ui.placeAboveField(bubbleNode, character.x + x, character.y + this._ui.img_track.y - height);
  }
  protected override onSleep(): void {
    this._speechBubble.displayObject.removeFromParent();
  }
  protected override onDispose(): void {
    this._speechBubble.dispose();
  }
  initData(isSelf: boolean, info: SceneRoleInfo): void {
    this._isSelf = isSelf;
    this._ui.cntlr_camp.selectedState = isSelf ? 'own' : 'enemy';
    this._ui.cntlr_boss.selectedState = info.isLarge ? 'boss' : 'ordinary';
    // Impossible values, so that the next update redraws the reused bar.
    this._direction = Number.NaN;
    this._hp = this._maxHp = -1;
    this._isAboveHead = false;
    this._canSpeak = info.isBoss && !isSelf;
    const dialogue = this._canSpeak && info.getDefineInfo()?.refreshCfg?.dialogue;
    this.setTalks(dialogue ? dialogue.split('#') : []);
  }
  setTalks(lines: string[]): void {
    B_BattleRoleTalkComp.of(this._speechBubble).setTalkInfos(lines);
  }
  /** Places the bar right above the character's head, including hats, as soon as the character has loaded. */
  placeAboveHead(avatar: RoleAvatar): void {
    if (this._isAboveHead) return;
    const { headTop } = avatar;
    if (headTop === null) return;
    this._isAboveHead = true;
    const { img_hp0, img_hp1 } = this._ui;
    const track = this._ui.img_track;
    const offsetY = headTop - BAR_GAP_PX - track.height - track.y;
    for (const part of [track, img_hp0, img_hp1]) part.y += offsetY;
  }
  update({ hp, maxHp, dir, isBoss }: SceneRoleInfo, battleTime: number): void {
    if (hp !== this._hp || maxHp !== this._maxHp) {
      this._hp = hp;
      this._maxHp = maxHp;
      // Hide full bars, except those of bosses, because they would cover faces in a crowd.
      const isVisible = isBoss || hp < maxHp;
      const hpImage = this._isSelf ? this._ui.img_hp0 : this._ui.img_hp1;
      hpImage.fillAmount = maxHp > 0 ? hp / maxHp : 0;
      hpImage.visible = this._ui.img_track.visible = isVisible;
    }
    if (dir !== this._direction) this._ui.img_dir.rotation = dir;
    this._direction = dir;
    if (this._canSpeak) B_BattleRoleTalkComp.of(this._speechBubble).onTick(battleTime);
  }
}

export class B_BattleRoleTalkComp extends withCntlr(BattleRoleTalkComp, SpeechBubbleCntlr) {}
export class B_BattleRoleBgComp extends withCntlr(BattleRoleBgComp, CampMarkerCntlr) {}
export class B_BattleRoleHpComp extends withCntlr(BattleRoleHpComp, HpBarCntlr) {}

type Bar = B_BattleRoleBgComp | B_BattleRoleHpComp;

/** Shows the ID of a role below its feet, for debugging. */
function showDebugId({ displayObject }: Bar, id: number): void {
  let label = displayObject.children.find((child) => child instanceof TextNode);
  if (!label) {
    label = new TextNode({ fontSize: 16, color: '#ffffff', align: 'center', autoSize: 'none' });
    label.width = 80;
    label.x = -40;
    label.y = 16;
    displayObject.addChild(label);
  }
  label.text = String(id);
}

/** Removed bars, for reuse. */
const barPools = { campMarker: [] as Bar[], hp: [] as Bar[] };
type BarKind = keyof typeof barPools;

function acquireBar(kind: BarKind): Bar | null {
  const name = kind === 'campMarker' ? 'BattleRoleBgComp' : 'BattleRoleHpComp';
  const bar = barPools[kind].pop() ?? (UIFactory.createObject('BattleCore', name) as Bar | null);
  bar?.awake();
  return bar;
}
function releaseBar(kind: BarKind, bar: Bar): void {
  // When a battle goes into the background, its avatars are destroyed together with their overlays.
  if (bar.displayObject.destroyed) {
    bar.dispose();
    return;
  }
  bar.displayObject.removeFromParent();
  bar.sleep();
  if (!bar.isDisposed) barPools[kind].push(bar);
}

export interface AttachedBar {
  kind: BarKind;
  bar: Bar;
}

/** Attaches a camp marker or a hit point bar to each role, and updates the bars of both houses. */
export class BattleRoleBloodViewPlugin extends RoleOverlayPlugin<AttachedBar> {
  /** Small monsters get a camp marker, and all others a hit point bar. Houses and leaders have neither. */
  protected override attach(role: BattleSceneRole): AttachedBar | null {
    const info = role.getInfo();
    if (info.isHouse || info.isLeader) return null;
    const kind = info.isMonster && !info.isLarge ? 'campMarker' : 'hp';
    const bar = acquireBar(kind);
    if (!bar) return null;
    bar.cntlr.initData(info.campId === PLAYER_CAMP, info);
    if (battleDebug.isShowId) showDebugId(bar, info.id);
    role.getAvatarProxy()!.addChildToLayer('layer_roleTopUI', bar.displayObject);
    bar.cntlr.update(info, this._recordModel.battleRecordTime);
    return { kind, bar };
  }
  protected override detach({ kind, bar }: AttachedBar): void {
    releaseBar(kind, bar);
  }

  protected override onViewTick(): void {
    for (const [id, { bar }] of this._overlays) {
      const role = this._roleModel.getRoleByIdIgnoreAlive(id);
      if (role) this.updateBar(bar, role);
    }
    const battleUI = this.ui.getBattleUI();
    if (!battleUI) return;
    const hud = B_BattleUIMain.of(battleUI);
    const ownHouse = this._roleModel.getHouseIgnoreAlive(PLAYER_CAMP)?.getInfo();
    const enemyHouse = this._roleModel.getHouseIgnoreAlive(ENEMY_CAMP)?.getInfo();
    if (ownHouse) hud.setAHp(ownHouse.hp, ownHouse.maxHp);
    if (enemyHouse) hud.setBHp(enemyHouse.hp, enemyHouse.maxHp);
  }
  private updateBar(bar: Bar, role: BattleSceneRole): void {
    const avatar = role.getAvatarProxy();
    if (bar.cntlr instanceof HpBarCntlr && avatar instanceof RoleAvatar) {
      bar.cntlr.placeAboveHead(avatar);
      bar.cntlr.placeSpeechBubble(this.ui, avatar.getContainer());
    }
    bar.cntlr.update(role.getInfo(), this._recordModel.battleRecordTime);
  }
}

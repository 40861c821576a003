import { type AttrSums, equipmentSums } from '../../../data/bonuses';
import { careers } from '../../../data/careers';
import { EquipSlots, Equips } from '../../../data/cells';
import { EquipData, type StrengthenCfg } from '../../../data/equipData';
import { ModuleId } from '../../../data/features';
import { MaterialType } from '../../../data/materialType';
import { Attr } from '../../../data/props';
import { AttrData } from '../../../data/roleData';
import type { EquipItemsRow, EquipSettingRow } from '../../../data/rows';
import { rowsOf } from '../../../data/tables';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { getUserGenData } from '../../framework/serviceMgr';
import { ImagePathUtils } from '../../utils/imagePathUtils';
import { oncePerFrame } from '../../utils/timers';
import { showPlainTip } from '../../utils/tips';
import {
  onDone,
  onReward,
  payOptimistically,
  type ResultCallback,
  type RewardCallback,
  setOptimistically,
  showAward,
} from '../featureService';
import { type ItemKind, UniqueItemService } from '../uniqueItemService';
import { type EquipMaterial, UserEquipMaterial } from './userEquipMaterial';

/** A place of the body where a piece can be worn. */
export interface EquipPosInfo {
  /** The number of the piece that is worn there. */
  id: number;
  type: number;
  level: number;
  /** What the next level costs. */
  basicCfg: StrengthenCfg | undefined;
}
export interface EquipPropertyInfo {
  castleType: number;
  atts: string[];
}
/** The attributes of camps that are listed. */
const LISTED_ATTRIBUTES = [Attr.atkPercent, Attr.hpPercent, Attr.damageUp];

const kind: ItemKind = {
  moduleId: ModuleId.Equip,
  materialType: MaterialType.EQUIP,
  dataType: Equips.type,
  table: 'equipItems',
  icon: ImagePathUtils.getEquipIconPath,
};

export class EquipService extends UniqueItemService<EquipMaterial, UserEquipMaterial> {
  declare readonly fires: UniqueItemService<any, any>['fires'] & { EQUIP_UPDATA_INFO: null };
  /** The server is raising all pieces. A second tap would find nothing left to raise. */
  private _raisesAll = false;
  private readonly tellPieces = oncePerFrame(() => this.fire('EQUIP_UPDATA_INFO'));

  protected override get kind(): ItemKind {
    return kind;
  }
  protected override basicOf({ type, quality }: EquipItemsRow): EquipSettingRow | undefined {
    return EquipData.getEquipCfg(type, quality);
  }
  override buildUserUniqueMaterial(material: EquipMaterial, gId: number): UserEquipMaterial {
    return new UserEquipMaterial(material, gId);
  }
  protected override onData(type: number): void {
    if (type === EquipSlots.type) this.fire('EQUIP_UPDATA_INFO');
    else if (type === kind.dataType) this.tellPieces();
  }
  /** Makes a piece to show, which the player need not have. */
  previewEquip(id: number, wearState = 0, gId = -1): UserEquipMaterial | null {
    const material = this.getMaterialById(id);
    if (!material) return null;
    const piece = new UserEquipMaterial(material, gId);
    piece.wearState = wearState;
    return piece;
  }

  get slotTypes(): number[] {
    return rowsOf('equipBasicSetting').map(({ type }) => type);
  }
  /** What is stored of the place where pieces of this type are worn. */
  getPosInfo(slot: number) {
    return getUserGenData().get(EquipSlots.at(slot));
  }
  /** The same under shorter names, with the price of the next level. */
  getEquipPosInfo(slot: number): EquipPosInfo {
    const { equipmentId: id, equipmentType: type, equipmentLevel: level } = this.getPosInfo(slot);
    return { id, type, level, basicCfg: EquipData.getStrengthenCfg(type, level) };
  }

  private get worn(): UserEquipMaterial[] {
    return this.getMyMaterials().filter((piece) => piece.isWorn);
  }
  /** The worn pieces by place. With `withDefaults` empty places show the piece with which they start. */
  getBodyEquips(withDefaults = false): UserEquipMaterial[] {
    const worn = this.worn;
    return this.slotTypes.flatMap((slot) => {
      const piece = worn.find(({ type }) => type === slot);
      if (piece || !withDefaults) return piece ?? [];
      return this.previewEquip(EquipData.getBasicCfg(slot)?.initEquip ?? 0) ?? [];
    });
  }
  get packageEquips(): UserEquipMaterial[] {
    return this.getMyMaterials().filter((piece) => !piece.isWorn);
  }
  getBodyEquip(slot: number, without = -1): UserEquipMaterial | undefined {
    return this.worn.find(({ type, gId }) => type === slot && gId !== without);
  }
  get haveUpgradeEquip(): boolean {
    return this.worn.some((piece) => piece.canUpgrade);
  }
  get haveBetterEquip(): boolean {
    const { wornQualities: worn } = this;
    return this.packageEquips.some(({ type, quality }) => quality > (worn.get(type) ?? 0));
  }
  /** The quality of the worn piece in each place. */
  get wornQualities(): Map<number, number> {
    return new Map(this.worn.map(({ type, quality }) => [type, quality]));
  }

  /** What all worn pieces add to a building of the castle. */
  getAttrByCastleType(castleType: number): AttrSums {
    return equipmentSums(getUserGenData(), castleType);
  }
  getAllCastleAttr(): EquipPropertyInfo[] {
    return careers.map((castleType) => {
      const sum = this.getAttrByCastleType(castleType);
      const atts = LISTED_ATTRIBUTES.map((id) => {
        const text = AttrData.getAttrTxt(`${id}:${sum[id] ?? 0}`);
        return text.slice(0, 2) + text.slice(text.indexOf('+'));
      });
      return { castleType, atts };
    });
  }

  /** Raises a place, whose level any piece in it has; with `oneKey` all places, as far as the player can pay. */
  reqUpgradeEquip(oneKey: boolean, slot: number, callback: ResultCallback = null): void {
    const net = ProtoSendHelper.instance;
    const failure = 'EquipmentLevelUp error code:';
    if (!oneKey) {
      const { basicCfg, level } = this.getEquipPosInfo(slot);
      const done = payOptimistically(basicCfg?.cost ?? '', onDone(failure, callback));
      const raised = { ...this.getPosInfo(slot), equipmentLevel: level + 1 };
      net.EquipmentLevelUp(0, slot, setOptimistically(EquipSlots.at(slot), raised, done));
    } else if (!this.haveUpgradeEquip) showPlainTip('当前没有可强化的装备');
    else if (!this._raisesAll) {
      this._raisesAll = true;
      net.EquipmentLevelUp(1, slot, (reply) => {
        this._raisesAll = false;
        onDone(failure, callback)(reply);
      });
    }
  }
  reqWearEquip(oneKey: boolean, gId: number, callback: ResultCallback = null): void {
    if (oneKey && !this.haveBetterEquip) {
      showPlainTip('当前没有更好的装备');
      return;
    }
    ProtoSendHelper.instance.EquipmentEquip(
      Number(oneKey),
      oneKey ? -1 : gId,
      onDone('EquipmentEquip error code:', callback),
    );
  }
  reqRecycleEquip(gIds: number[], callback: RewardCallback = null): void {
    ProtoSendHelper.instance.EquipmentDecompose(
      gIds,
      onReward('EquipmentDecompose error code:', (reward) => {
        callback?.(0, reward);
        showAward(reward);
      }),
    );
  }

  // Unused so far: for screens that show the levels of all places at once.
  get posIntensifyInfo(): Record<number, EquipPosInfo> {
    return Object.fromEntries(this.slotTypes.map((slot) => [slot, this.getEquipPosInfo(slot)]));
  }
}

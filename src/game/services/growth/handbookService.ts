import type { FeatureId } from '../../../base/ids';
import { ProtoSendHelper } from '../../../projectCore/net/sendHelpers';
import { HandbookData } from '../../data/featureData';
import { ModuleId } from '../../data/features';
import type { Prop } from '../../data/props';
import { AttrData } from '../../data/roleData';
import type { HandbookRewardSettingRow } from '../../data/rows';
import { rowsOf } from '../../data/tables';
import { getGlobalGenData, serviceOf } from '../../framework/serviceMgr';
import {
  type Done,
  doneAnswer,
  FeatureService,
  onDataChange,
  type Rewarded,
  rewardAnswer,
} from '../featureService';

export const HandbookEvent = { REWARD: 'HANDBOOK_REWARD_CHANGE', SCORE: 'HANDBOOK_SCORE_CHANGE' } as const;
const GLOBAL = 0;
const TIERS = 9;
const SCORE = 0;

interface HandbookInfo {
  heroId: number;
  /** Stars that have been scored. */
  level: number;
}

/** The book of heroes: new stars score, and the score makes all heroes stronger. */
export class HandbookService extends FeatureService {
  override getModuleId(): FeatureId {
    return ModuleId.Handbook;
  }
  override getGenDataType(): number {
    return 40;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    onDataChange((type, id) => {
      if (type === GLOBAL && id === TIERS) this.fire(HandbookEvent.REWARD);
    });
  }
  protected override onCell(): void {
    this.fire(HandbookEvent.SCORE);
  }

  get totalScore(): number {
    return this.read(SCORE, 0);
  }
  /** Number of rewards taken. */
  get rewardIndex(): number {
    return getGlobalGenData<number>(TIERS) ?? 0;
  }
  get rewardCfg(): HandbookRewardSettingRow | undefined {
    return HandbookData.rewardCfgs[this.rewardIndex];
  }
  getHandbookInfo(heroId: number): HandbookInfo {
    return this.read(heroId, { heroId, level: 0 });
  }
  heroCanGetScore(heroId: number): boolean {
    const hero = serviceOf('HeroService').getHeroInfoById(heroId);
    return hero !== null && this.getHandbookInfo(heroId).level < hero.starCur;
  }
  get allAttrArr(): Prop[] {
    return HandbookData.rewardCfgs
      .slice(0, this.rewardIndex)
      .flatMap(({ propsAdd }) => AttrData.transformProps(propsAdd));
  }
  get attrMap(): Record<number, Prop> {
    const map: Record<number, Prop> = {};
    for (const prop of this.allAttrArr) {
      const known = map[prop.propType];
      if (known) known.propValue += prop.propValue;
      else map[prop.propType] = prop;
    }
    return map;
  }
  get handbookTeamAttrMap(): Record<number, number> {
    return Object.fromEntries(Object.values(this.attrMap).map((prop) => [prop.propType, prop.propValue]));
  }
  get showRed(): boolean {
    const next = this.rewardCfg;
    return (
      (next !== undefined && this.totalScore >= Number(next.name)) ||
      rowsOf('heroBasicSetting').some(({ id }) => this.heroCanGetScore(id))
    );
  }

  reqHeroStarScore(heroId: number, callback: Done = null): void {
    ProtoSendHelper.instance.IllustratedHandbookHeroUpStar(
      heroId,
      doneAnswer('IllustratedHandbookHeroUpStar error=', callback),
    );
  }
  reqGetReward(callback: Rewarded = null): void {
    ProtoSendHelper.instance.IllustratedHandbookTakeTotalStarReward(
      rewardAnswer('IllustratedHandbookTakeTotalStarReward error=', (reward) => callback?.(0, reward)),
    );
  }
}

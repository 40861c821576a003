import type { BonusWrapper } from '../../../base/bonus';
import { LotteryData, LotteryType } from '../../../data/featureData';
import { FeatureId } from '../../../data/features';
import type { LotteryPoolRow } from '../../../data/rows';
import { UIPackage } from '../../../engine/ui/uiPackage';
import { playBurst } from '../../comp/glowEffects';
import { HeroCharacter } from '../../comp/heroCharacter';
import { createVirtualList } from '../../comp/virtualList';
import { PopupModuleMgr } from '../../popup/popupModuleMgr';
import { screenModule } from '../../registry/screenModule';
import { heroService } from '../../services/hero/heroService';
import { LotteryBinder, LotteryMain } from '../../ui/Lottery';
import { itemUrl } from '../../utils/itemUrl';
import { LotteryDrawCntlr } from './draw';

const CHARACTER_SCALE = 1.5;
const MATERIAL_SERVICES = ['MoneyService', 'BasicItemService'] as const;

/** The page for drawing heroes, with a crystal ball. */
export class LotteryCntlr extends LotteryDrawCntlr<LotteryMain, number | undefined> {
  protected readonly lotteryType = LotteryType.Normal;
  protected readonly drawVerb = '招募';
  protected override readonly hasFreeFirstDraw = true;
  private _characters: HeroCharacter[] = [];

  constructor() {
    super(LotteryMain);
  }
  protected override onBindGCompents(): void {
    LotteryBinder.bindAll();
  }
  protected override onBuildComplete(): void {
    super.onBuildComplete();
    const { ui } = this;
    // A list with a single row: the banner ("guanggao") of the pool that this screen is about.
    const pools = LotteryData.lotteryCfgs.filter(({ id }) => id === this.lotteryType);
    createVirtualList(ui.list, (row: LotteryPoolRow, cell) => {
      cell.icon = itemUrl(`Lottery/GuangGao0${row.type}`);
    })
      .refresh([...pools])
      .select(0);
    this._characters = [ui.gp_role1, ui.gp_role2].map(
      (container) => new HeroCharacter(container, CHARACTER_SCALE),
    );
  }
  protected override onShow(): void {
    // The first two heroes of the team stand next to the crystal ball.
    const team = heroService().currSelectTeamFormationHeroList;
    this._characters.forEach((character, i) => {
      character.show(team[i]?.heroID);
    });
    this.refreshView();
    // Preloads the textures of the cards, which appear right after the flash.
    UIPackage.getByName('LotteryShow')?.loadAtlases(() => {});
  }
  protected override onHide(): void {
    for (const character of this._characters) character.clear();
    super.onHide();
  }
  protected playReveal(bestQuality: number): void {
    const { ui } = this;
    for (const character of this._characters) character.play('win');
    const showReward = (): void => {
      // If the player has left the page, the reward was already shown.
      if (this.isDrawing) ui.flash.play(() => this.showPendingReward());
    };
    ui.draw.play(() => playBurst(ui.gp_role4, bestQuality, showReward));
  }
  protected showDrawnReward(reward: BonusWrapper): void {
    PopupModuleMgr.me.showAnnouncement(FeatureId.LotteryShow, reward);
    this.endReveal();
    for (const character of this._characters) character.play('idle');
  }
}
export const LotteryModule = screenModule(LotteryCntlr, [
  ['LotteryService', 'LOTTERY_INFO_UPGRADE', 'refreshView'],
  ...MATERIAL_SERVICES.map((service) => [service, 'ME_MATERIAL_UPDATE', 'refreshView'] as const),
]);

import type { AppEvent } from '../../../base/events';
import type { FeatureId } from '../../../base/ids';
import { ModuleId } from '../../../data/features';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { serviceOf } from '../../framework/serviceMgr';
import type { HeadFrameService, HeadService } from '../material/timedServices';
import { UserPhotoView } from '../userDataService';

export const ChicType = { Head: 0, HeadFrame: 1 } as const;
const DEFAULT_ID = 101;

export interface ChicInfo {
  id: number;
  type: number;
  name: string;
  desc: string;
  access: string;
  quality: number;
  icon: string;
}

/** The player's picture and its frame. */
export class PlayerChicService extends ServiceBaseWithReconnect {
  /** The chosen picture and the chosen frame. */
  private readonly _current = [DEFAULT_ID, DEFAULT_ID];

  override getModuleId(): FeatureId {
    return ModuleId.PlayerChic;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    const user = serviceOf('UserDataService');
    const info: UserInfoData | null = user.userInfoData ?? null;
    if (info?.headPortrait)
      this._current[ChicType.Head] =
        Number(UserPhotoView.getPhotoIndexByPath(info.headPortrait)) || DEFAULT_ID;
    if (info?.headPortraitFrame)
      this._current[ChicType.HeadFrame] =
        Number(UserPhotoView.getPhotoFrameIndexByPath(info.headPortraitFrame)) || DEFAULT_ID;
    const follow =
      (kind: number) =>
      ({ data }: AppEvent<number>): void => {
        this._current[kind] = data;
      };
    user.on('CHANGE_HEAD', follow(ChicType.Head), this);
    user.on('CHANGE_HEAD_FRAME', follow(ChicType.HeadFrame), this);
  }
  get headPortrait(): number {
    return this._current[ChicType.Head];
  }
  get headPortraitFrame(): number {
    return this._current[ChicType.HeadFrame];
  }
  private materials(kind: number): HeadService | HeadFrameService {
    return serviceOf(kind === ChicType.Head ? 'HeadService' : 'HeadFrameService');
  }
  get headPath(): string {
    return this.materials(ChicType.Head).getMiddleViewPath(this.headPortrait);
  }
  get headFramePath(): string {
    return this.materials(ChicType.HeadFrame).getMiddleViewPath(this.headPortraitFrame);
  }

  getChicVo(kind: number, id: number): ChicInfo | null {
    const service = this.materials(kind);
    const material = service.getMaterialById(id);
    if (!material) return null;
    const { name, des, quality, access } = material.defineData as typeof material.defineData & {
      access: string;
    };
    return { id, type: kind, name, desc: des, access, quality, icon: service.getMiddleViewPath(id) };
  }
  chicIsUnlock(kind: number, id: number): boolean {
    const owned = this.materials(kind).getMyMaterials();
    return this._current[kind] === id || owned.some((each) => each.materialId === id && !each.isExpired);
  }
  /** All pictures or frames. Those that the player may choose come first. */
  getChicVos(kind: number): ChicInfo[] {
    const rank = ({ id }: ChicInfo): number => Number(!this.chicIsUnlock(kind, id));
    return [...this.materials(kind).getMaterialsMap().keys()]
      .flatMap((id) => this.getChicVo(kind, id) ?? [])
      .sort((a, b) => rank(a) - rank(b) || a.id - b.id);
  }
}

import { FeatureId } from '../../../data/features';
import { ServiceBaseWithReconnect } from '../../../projectCore/services/serviceBaseWithReconnect';
import type { UserInfoData } from '../../../protocol/records/userInfoData';
import { serviceOf } from '../../registry/serviceMgr';
import type { HeadFrameService, HeadService } from '../material/expiringServices';
import { UserPhotoView } from '../player/userDataService';

/** "Chic" means the decoration of a profile: its picture or the frame around it. */
export const ChicType = { Head: 0, HeadFrame: 1 } as const;
const DEFAULT_ID = 101;

/** A profile picture or frame. */
export interface ChicInfo {
  id: number;
  type: number;
  name: string;
  desc: string;
  /** How to get it. */
  access: string;
  quality: number;
  icon: string;
}

/** Manages the player's profile picture and its frame. */
export class PlayerChicService extends ServiceBaseWithReconnect {
  /** IDs of the current picture and frame, by `ChicType`. */
  private readonly _selectedIds = [DEFAULT_ID, DEFAULT_ID];

  override getModuleId(): FeatureId {
    return FeatureId.PlayerChic;
  }
  protected override initOKEnd(): void {
    super.initOKEnd();
    const user = serviceOf('UserDataService');
    const info: UserInfoData | null = user.userInfoData ?? null;
    if (info?.headPortrait)
      this._selectedIds[ChicType.Head] =
        Number(UserPhotoView.getPhotoIndexByPath(info.headPortrait)) || DEFAULT_ID;
    if (info?.headPortraitFrame)
      this._selectedIds[ChicType.HeadFrame] =
        Number(UserPhotoView.getPhotoFrameIndexByPath(info.headPortraitFrame)) || DEFAULT_ID;
    user.on('CHANGE_HEAD', ({ data: id }) => {
      this._selectedIds[ChicType.Head] = id;
    });
    user.on('CHANGE_HEAD_FRAME', ({ data: id }) => {
      this._selectedIds[ChicType.HeadFrame] = id;
    });
  }
  get headPortrait(): number {
    return this._selectedIds[ChicType.Head];
  }
  get headPortraitFrame(): number {
    return this._selectedIds[ChicType.HeadFrame];
  }
  private getMaterialService(kind: number): HeadService | HeadFrameService {
    return serviceOf(kind === ChicType.Head ? 'HeadService' : 'HeadFrameService');
  }
  get headPath(): string {
    return this.getMaterialService(ChicType.Head).getMiddleViewPath(this.headPortrait);
  }
  get headFramePath(): string {
    return this.getMaterialService(ChicType.HeadFrame).getMiddleViewPath(this.headPortraitFrame);
  }

  /** Returns a profile picture or frame for display. */
  getChicVo(kind: number, id: number): ChicInfo | null {
    const service = this.getMaterialService(kind);
    const material = service.getMaterialById(id);
    if (!material) return null;
    const { name, des, quality, access } = material.defineData as typeof material.defineData & {
      access: string;
    };
    return { id, type: kind, name, desc: des, access, quality, icon: service.getMiddleViewPath(id) };
  }
  /** Returns whether the player owns a profile picture or frame. */
  chicIsUnlock(kind: number, id: number): boolean {
    const ownedMaterials = this.getMaterialService(kind).getMyMaterials();
    return (
      this._selectedIds[kind] === id ||
      ownedMaterials.some((item) => item.materialId === id && !item.isExpired)
    );
  }
  /** Returns all pictures or frames. Those that the player can select come first. */
  getChicVos(kind: number): ChicInfo[] {
    const getSortKey = ({ id }: ChicInfo): number => Number(!this.chicIsUnlock(kind, id));
    return [...this.getMaterialService(kind).getMaterialsMap().keys()]
      .map((id) => this.getChicVo(kind, id))
      .filter((info) => info !== null)
      .sort((a, b) => getSortKey(a) - getSortKey(b) || a.id - b.id);
  }
}

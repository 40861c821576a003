import type { XY } from '../geometry/mathUtil';
import { type AvatarContainer, type AvatarProxy, tryUpdateView } from './avatarProxy';
import { BattleRoleAvatarBuildUtil, type PathHandler } from './avatarProxyFactory';

/**
 * The view of a battle, as the rules see it.
 *
 * Battles can't run in the background yet, where they would continue without a view while the player is on other
 * screens. So `isHelperEnabled` is always true, and `UE_enterBackground`, `BRE_switchBackground` and
 * `BRE_trySwitchBackground` are never fired. While the browser tab is hidden, the battle is paused:
 * `src/base/frameListener.ts`.
 */
export interface BattleUIModel {
  /** False while the battle is in the background. No avatars are created then. */
  readonly isHelperEnabled: boolean;
  /** Image caches by kind of avatar. Unused so far: all kinds share one cache. */
  readonly mcHelper: unknown;
  readonly dbHelper: unknown;
  readonly spineHelper: unknown;
  readonly fguiHelper: unknown;
  addUIView(layer: string, view: AvatarContainer): void;
  addBattleSceneView(layer: string, view: AvatarContainer): void;
  /** Converts a position of the rules to the one at which the effects of a skill are displayed. */
  toDisplayPosition(position: XY, skillId: number): XY;
  /** Moves a view to a position on the field, which comes from `toDisplayPosition`. */
  updateSceneItemPos(view: AvatarContainer, x: number, y: number): void;
  /** Centres a view in the design size. `addGridObject` with grid type 5 keeps it centred on other sizes. */
  centerOnScreen(view: AvatarContainer): void;
  /** Keeps an object in its cell of the screen grid when the window is resized. */
  addGridObject(view: AvatarContainer, gridType: number): void;
}

/**
 * Creates the avatar of an object on the field. Returns null in headless battles and in the background. `isExactPath`:
 * see `BattleRoleAvatarBuildUtil`.
 */
export function buildFieldAvatar(
  ui: BattleUIModel | undefined,
  appearance: { avatarType?: string; avatarPath?: string },
  pathHandler: PathHandler | undefined,
  isExactPath = false,
): AvatarProxy | null {
  if (!ui?.isHelperEnabled || !appearance.avatarPath) return null;
  const { avatarType, avatarPath } = appearance;
  return tryUpdateView(
    () =>
      BattleRoleAvatarBuildUtil.buildRoleAvatar(
        avatarType,
        avatarPath,
        () => ui.mcHelper,
        () => ui.dbHelper,
        () => ui.spineHelper,
        () => ui.fguiHelper,
        pathHandler,
        isExactPath,
      ),
    () => avatarPath, // Names the avatar in error reports.
  );
}

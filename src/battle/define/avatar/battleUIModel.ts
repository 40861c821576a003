import { type AvatarContainer, type AvatarProxy, tryUpdateView } from './avatarProxy';
import { BattleRoleAvatarBuildUtil, type CacheProvider, type PathHandler } from './avatarProxyFactory';

/**
 * What the rules know of the battle's screen.
 *
 * Nothing in the game sends a battle to the background yet, where it would go on without pictures while its player
 * looks at other screens. So `isHelperEnabled` is always true, and `UE_enterBackground`, `BRE_switchBackground` and
 * `BRE_trySwitchBackground` are never fired. When the browser's tab sleeps, the battle stands still:
 * `src/base/frameListener.ts`.
 */
export interface BattleUIModel {
  /** False while the battle is in the background: then no figures are built. */
  readonly isHelperEnabled: boolean;
  /** Stores of loaded pictures, by kind of figure. Unused so far: all kinds share one store. */
  readonly mcHelper: unknown;
  readonly dbHelper: unknown;
  readonly spineHelper: unknown;
  readonly fguiHelper: unknown;
  addUIView(layer: string, view: AvatarContainer): void;
  addBattleSceneView(layer: string, view: AvatarContainer): void;
  /** How far down a place of the fight is shown. */
  getViewLogicY(y: number): number;
  /** Moves a view to a place on the field. */
  updateSceneItemPos(view: AvatarContainer, x: number, y: number): void;
  /** Moves a view into the middle of the whole screen. */
  placeOnScreen(view: AvatarContainer): void;
  /** Keeps it in its cell of the screen's grid, however large the window is. */
  addGridObject(view: AvatarContainer, gridType: number): void;
}

/** A figure for a thing on the field, or none when nobody watches. */
export function buildFieldAvatar(
  ui: BattleUIModel | undefined,
  look: { avatarType?: string; avatarPath?: string },
  pathHandler: PathHandler | undefined,
  keepPath: boolean,
): AvatarProxy | null {
  if (!ui?.isHelperEnabled || !look.avatarPath) return null;
  const store =
    (kind: 'mcHelper' | 'dbHelper' | 'spineHelper' | 'fguiHelper'): CacheProvider =>
    () =>
      ui[kind];
  const { avatarType, avatarPath } = look;
  return tryUpdateView(
    () =>
      BattleRoleAvatarBuildUtil.buildRoleAvatar(
        avatarType,
        avatarPath,
        store('mcHelper'),
        store('dbHelper'),
        store('spineHelper'),
        store('fguiHelper'),
        pathHandler,
        keepPath,
      ),
    () => avatarPath,
  );
}

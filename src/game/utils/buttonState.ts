/** For buttons without a badge, or whose badge has another meaning. */
export const NO_BADGE = null;
/**
 * Greys out a button while its action isn't available, for example because the player can't pay the price. The button
 * stays clickable, to show what is missing. `badge` is visible while the action is available.
 */
export function setButtonAvailable(
  button: { grayed: boolean; comp_redPoint?: { visible: boolean } },
  isAvailable: boolean,
  badge: { visible: boolean } | null | undefined = button.comp_redPoint,
): void {
  button.grayed = !isAvailable;
  if (badge) badge.visible = isAvailable;
}

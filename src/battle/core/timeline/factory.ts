import type { TimelineActionBase, TimelineNode } from './actionBase';

export type ActionClass = new (node: TimelineNode<any>) => TimelineActionBase<any>;

const builtIn = new Map<string, ActionClass>();
const game = new Map<string, ActionClass>();

/** Classes of the actions by their type; the game's come before the built-in ones. */
export const TimelineActionFactory = {
  buildAction(type: string, node: TimelineNode): TimelineActionBase {
    const Action = game.get(type) ?? builtIn.get(type);
    if (!Action) throw new Error(`unknown action "${type}"`);
    return new Action(node);
  },
  regAction(type: string, cls: ActionClass): void {
    game.set(type, cls);
  },
  regBuildIn(type: string, cls: ActionClass): void {
    builtIn.set(type, cls);
  },

  // Unused so far: for tools that ask for the types of actions, or exchange all those of the game.
  checkSupportActionType(type: string): boolean {
    return game.has(type) || builtIn.has(type);
  },
  clearGameCls(): void {
    game.clear();
  },
};

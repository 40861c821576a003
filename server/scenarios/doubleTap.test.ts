// A double tap must only act on what the player saw, not on what the first tap has moved there.

import { expect, it, vi } from 'vitest';
import { FeatureId } from '../../src/data/features';
import { Outposts, PlayerValues, Teams } from '../../src/data/storedValues';
import type { Node } from '../../src/engine/display/node';
import { PointerType } from '../../src/engine/display/pointer';
import { UIObject } from '../../src/engine/ui/uiObject';
import { LayerManager } from '../../src/framework/panels/layerManager';
import { RenameType } from '../../src/game/module/setting/names';
import { GameModuleMgr } from '../../src/game/registry/gameModuleMgr';
import { serviceOf } from '../../src/game/registry/serviceMgr';
import { RandomNameUtils } from '../../src/projectCore/config/randomNames';
import { playerSetups } from '../../tools/screens/players';
import { Clock } from '../clock';
import { sendMail } from '../rules/common/mail';
import { startClient } from '../testing/client';
import { createTestGame } from '../testing/game';
import { countItems, describeChanges } from '../testing/ownedItems';
import { openScreens, visibleObjectsIn } from '../testing/screens';
import { clickEverything } from '../testing/screenTour';

const FRAME_MS = 16;
/** Frames between two quick taps. */
const QUICK_TAP_FRAMES = 8;
/** Frames until a slow animation may have moved something below the pointer. */
const SETTLED_FRAMES = 90;
/** Number of friends, friend requests and mails. */
const LIST_LENGTH = 9;

const { stage } = LayerManager.instance;
const game = createTestGame();
game.change(playerSetups.endgame);
game.change(({ player, now }) => {
  for (let i = 0; i < LIST_LENGTH; i++)
    sendMail(player, now, { title: `gift ${i}`, text: '', reward: '1:1:1' });
});
addFriendsAndApplicants('old');
const client = startClient(game);
openScreens(game);
Object.assign(stage, { width: 640, height: 1136 });
vi.spyOn(serviceOf('BattleEventService'), 'enterBattle').mockImplementation(() => {});

/** Creates players, some of whom become friends, while the others stay friend requests. */
function addFriendsAndApplicants(name: string): void {
  for (let i = 0; i < 2 * LIST_LENGTH; i++) {
    const other = game.join(`${name} ${i}`);
    other.ask('FriendOperate', { userId: game.uid, opType: 1 });
    if (i < LIST_LENGTH) game.ask('HandleFriendApply', { batchFlag: 0, opFlag: 1, userId: other.uid });
  }
}
function advanceFrames(frames: number): void {
  for (let frame = 0; frame < frames; frame++) {
    Clock.move(FRAME_MS);
    vi.advanceTimersByTime(FRAME_MS);
    client.frames(1);
    stage.pointer.checkTapTarget();
  }
}

interface Target {
  button: unknown;
  /** Text without numbers, because prices change. */
  words: string;
}
function findTarget(x: number, y: number): Target {
  let node: Node | null = stage.hitTest(x, y);
  while (node && !node.has(PointerType.CLICK)) node = node.parent;
  const button = node?.owner;
  const texts = button instanceof UIObject ? visibleObjectsIn(button).map(({ text }) => text ?? '') : [];
  return { button, words: texts.join(' ').replace(/[\d.,/]+/g, '') };
}
const isSameRequestType = (request: string, other = ''): boolean =>
  request.split(' ')[0] === other.split(' ')[0];
const isSame = (a: Target, b: Target): boolean => a.button === b.button && a.words === b.words;

it('a second tap at the same position buys, closes or changes nothing else', () => {
  const faults: string[] = [];
  clickEverything(
    FeatureId.Lobby,
    () => client.wait(),
    (name, { node }) => {
      const area = node.getStageRect();
      const [x, y] = [area.x + area.width / 2, area.y + area.height / 2];
      advanceFrames(SETTLED_FRAMES);
      const first = findTarget(x, y);
      const sentRequests: string[] = [];
      const tap = (when = ''): void => {
        const target = findTarget(x, y);
        const before = countItems(game.player);
        const open = [...GameModuleMgr.me.getModuleList()];
        client.sent.length = 0;
        stage.pointer.press(x, y);
        stage.pointer.release(x, y);
        const requests = client.sent.map(({ id, body }) => `${id} ${body}`);
        if (!when) sentRequests.push(...requests);
        // Requests for several entries may be repeated.
        const sameType = sentRequests.filter((one) => isSameRequestType(one, requests[0]));
        if (sameType.length === 1 && sameType[0] !== requests[0])
          faults.push(`${name}: a tap ${when} sends the same request for another entry`);
        if (isSame(target, first)) return;
        const paid = describeChanges(before, countItems(game.player), -1);
        if (paid) faults.push(`${name}: a tap ${when} pays ${paid} for "${target.words}"`);
        const closed = open.filter((id) => !GameModuleMgr.me.isOpen(id));
        if (closed.length > 0) faults.push(`${name}: a tap ${when} closes ${closed}`);
      };
      client.late(
        () => {
          tap();
          advanceFrames(QUICK_TAP_FRAMES);
          tap('before the response');
        },
        () => {},
      );
      advanceFrames(1);
      tap('after the response');
      for (let frame = 0, last = first; frame < SETTLED_FRAMES; frame++) {
        advanceFrames(1);
        const target = findTarget(x, y);
        if (!isSame(target, last)) tap('as soon as something else is there');
        last = target;
      }
    },
  );
  expect(faults).toEqual([]);
});

it('two taps on the first row of a list change one entry, and the next one can be tapped soon', () => {
  addFriendsAndApplicants('new');
  const outpost = Outposts.byId(1);
  game.change(({ player }) => player.set(outpost, { ...player.get(outpost)!, sendTaskHero: {} }));
  const rows: [FeatureId, unknown, (ui: any) => UIObject][] = [
    [FeatureId.AdventureHeroDispatch, 1, (ui) => ui.listHeroAll.children[0]],
    [FeatureId.FriendApply, undefined, (ui) => ui.list_apply.children[0].btn_remove],
  ];
  const requests = rows.map(([id, data, rowIn]) => {
    GameModuleMgr.me.closeModuleAll();
    GameModuleMgr.me.openUntyped(id, data);
    advanceFrames(SETTLED_FRAMES);
    client.sent.length = 0;
    const area = rowIn(GameModuleMgr.me.getModule(id)!.cntlr!.ui).node.getStageRect();
    const point: [number, number] = [area.x + area.width / 2, area.y + area.height / 2];
    const tap = (): void => {
      stage.pointer.press(...point);
      stage.pointer.release(...point);
    };
    const counts = [QUICK_TAP_FRAMES, SETTLED_FRAMES, QUICK_TAP_FRAMES].map((frames) => {
      tap();
      advanceFrames(frames);
      return client.sent.length;
    });
    advanceFrames(SETTLED_FRAMES);
    // The response arrives while the pointer is down.
    client.late(
      () => {
        tap();
        stage.pointer.press(...point);
      },
      () => {},
    );
    stage.pointer.release(...point);
    return [...counts, client.sent.length];
  });
  expect(requests).toEqual(rows.map(() => [1, 1, 2, 3]));
});

it('a double tap submits a text once, without a message about the second tap', () => {
  // The platform's response is pending.
  const checkText = vi.spyOn(RandomNameUtils, 'checkMsgValid').mockImplementation(() => {});
  const forms: [FeatureId, data: unknown, (ui: any) => [input: UIObject, button: UIObject]][] = [
    [FeatureId.Chat, { defaultChatType: 0 }, (ui) => [ui.txt_content, ui.btn_send]],
    [FeatureId.RenameConfirm, { type: RenameType.Hero }, (ui) => [ui.txt_input, ui.btn_confirm]],
  ];
  for (const [id, data, partsOf] of forms) {
    GameModuleMgr.me.closeModuleAll();
    GameModuleMgr.me.openUntyped(id, data);
    advanceFrames(SETTLED_FRAMES);
    const [input, button] = partsOf(GameModuleMgr.me.getModule(id)!.cntlr!.ui);
    const { x, y, width, height } = button.node.getStageRect();
    input.text = '早安';
    checkText.mockClear();
    client.toasts.length = 0;
    for (let i = 0; i < 2; i++) {
      stage.pointer.press(x + width / 2, y + height / 2);
      stage.pointer.release(x + width / 2, y + height / 2);
      advanceFrames(QUICK_TAP_FRAMES);
    }
    expect([checkText.mock.calls.length, ...client.toasts]).toEqual([1]);
  }
  checkText.mockRestore();
});

it('a tap on a locked chest shows its reward, a second one hides it, and other presses and scrolling close the tooltip', () => {
  GameModuleMgr.me.closeModuleAll();
  GameModuleMgr.me.openModule(FeatureId.Chapter);
  advanceFrames(SETTLED_FRAMES);
  const levels = GameModuleMgr.me.getModule<any>(FeatureId.ChapterReward).cntlr.ui.list_chapter.children;
  const tapChest = (level: number): boolean => {
    const { x, y, width, height } = levels[level].list_reward.children[2].btn_reward.node.getStageRect();
    stage.pointer.press(x + width / 2, y + height / 2);
    stage.pointer.release(x + width / 2, y + height / 2);
    advanceFrames(SETTLED_FRAMES);
    return GameModuleMgr.me.isOpen(FeatureId.PreviewAward);
  };
  const isTooltipOpen = [0, 1, 1, 0].map(tapChest);
  stage.pointer.press(1, 1);
  isTooltipOpen.push(GameModuleMgr.me.isOpen(FeatureId.PreviewAward));
  stage.pointer.release(1, 1);
  expect(isTooltipOpen).toEqual([true, true, false, true, false]);
  expect(tapChest(1)).toBe(true);
  stage.pointer.wheel(320, 568, 0, 100);
  advanceFrames(SETTLED_FRAMES);
  expect(GameModuleMgr.me.isOpen(FeatureId.PreviewAward)).toBe(false);
});

/** Taps a row, and updates data while the pointer is down. */
function pressDuring(row: any, news: () => void): void {
  const area = row.node.getStageRect();
  const point: [number, number] = [area.x + area.width / 2, area.y + area.height / 2];
  stage.pointer.press(...point);
  news();
  stage.pointer.release(...point);
}

it("a response that doesn't change a row doesn't cancel a tap on it", () => {
  GameModuleMgr.me.closeModuleAll();
  GameModuleMgr.me.openModule(FeatureId.BattleRogueSkill, 1);
  advanceFrames(SETTLED_FRAMES);
  const { ui } = GameModuleMgr.me.getModule<any>(FeatureId.BattleRogueSkill).cntlr;
  pressDuring(ui.list.children[0], () =>
    serviceOf('BattleRogueSkillService').fire('BattleRogueSkill_UPDATA_INFO'),
  );
  expect(GameModuleMgr.me.isOpen(FeatureId.BattleRogueSkillTree)).toBe(true);
});

it('tapping a team works while the server updates the teams', () => {
  GameModuleMgr.me.closeModuleAll();
  GameModuleMgr.me.openModule(FeatureId.Lobby);
  GameModuleMgr.me.openModule(FeatureId.Hero);
  advanceFrames(SETTLED_FRAMES);
  const { list_team } = GameModuleMgr.me.getModule<any>(FeatureId.Hero).cntlr.ui;
  const team = Teams.byId(1);
  pressDuring(list_team.children[1], () => {
    game.change(({ player }) =>
      player.set(team, { ...player.get(team), battleForce: player.get(team).battleForce + 1 }),
    );
    client.wait();
  });
  client.wait();
  expect(game.player.get(PlayerValues.selectedTeam)).toBe(1);
});

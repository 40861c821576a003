// What players see of each other, and the people who live in every zone: a new player is never alone.

import { randomNames } from '../../../content/words/names';
import { randArray } from '../../../src/base/randomUtil';
import { sameFormationCareerNum, TeamMaxHeroNum } from '../../../src/data/careers';
import { Camps, Equips, Fashions, Heroes, Level, Slots, Teams, Tower } from '../../../src/data/cells';
import { ModuleId } from '../../../src/data/features';
import { HeroData } from '../../../src/data/heroData';
import { HeroQualityToColorArr } from '../../../src/data/qualities';
import { rowsOf } from '../../../src/data/tables';
import { UserInfoData } from '../../../src/protocol/records/userInfoData';
import { Clock } from '../../clock';
import type { World } from '../../net/turn';
import type { Player, Profile } from '../../player/player';
import { isOpen } from './modules';
import { teamOf, updatePower } from './strength';

export const HEAD = 'customPhoto://';
export const FRAME = 'customPhotoFrame://';
export const DEFAULT_HEAD = 101;
export const DEFAULT_FRAME = 201;

type Person = Pick<Player, 'uid' | 'account' | 'zone' | 'created' | 'nickname' | 'profile'>;

export function gameExtOf({ profile }: Person): string {
  return JSON.stringify({ fashionId: profile.fashionId ?? 0 });
}

export function publicInfo(person: Person): UserInfoData {
  const { profile } = person;
  const info = new UserInfoData();
  info.userUID = person.uid;
  info.nickName = person.nickname;
  info.headPortrait = profile.headPortrait ?? `${HEAD}${DEFAULT_HEAD}`;
  info.headPortraitFrame = profile.headPortraitFrame ?? `${FRAME}${DEFAULT_FRAME}`;
  info.level = profile.level ?? 1;
  info.battleNumber = profile.power ?? 0;
  info.gameExt = gameExtOf(person);
  info.registTime = Clock.past(person.created);
  info.subZoneId = person.zone;
  info.platformId = person.account;
  if (profile.muted) info.setAuthInfo(JSON.stringify({ userChatForbidden: 1 }));
  return info;
}

/** As they were after their last request. */
export function personOf(world: World, uid: number): (Person & { seen: number }) | null {
  const row = world.store.findByUid(uid) as
    | (Omit<Person, 'profile'> & { profile: string; seen: number })
    | undefined;
  return row ? { ...row, profile: JSON.parse(row.profile) as Profile } : null;
}

const RESIDENTS = 24;
const RESIDENT = 'resident-';
const TOP_LEVEL = 55;
export const isResident = ({ account }: Pick<Person, 'account'>): boolean => account.startsWith(RESIDENT);

/** From a beginner to a veteran, each with a team that fits. */
export function settleZone(world: World, zone: number, now: number): void {
  if (world.store.findPlayer(`${RESIDENT}0`, zone)) return;
  const [first, second] = randomNames;
  const names = randArray(
    first.flatMap((start) => second.map((end) => start + end)),
    Math.random,
  );
  for (let i = 0; i < RESIDENTS; i++) {
    const name = names.find((each) => !world.store.findByName(each))!;
    const uid = world.store.createPlayer(`${RESIDENT}${i}`, zone, name, now);
    const resident = world.player(uid)!;
    settle(resident, Math.round(2 + (TOP_LEVEL - 2) * (i / (RESIDENTS - 1)) ** 1.5));
    // Lists that are read in this turn show them already.
    resident.save(world.store);
  }
}

function settle(player: Player, mainLevel: number): void {
  const careers: number[] = [];
  const best = 2 + Math.floor(mainLevel / 12);
  const team = randArray(HeroData.heroMetarialIds.slice(), Math.random).filter((id) => {
    const { heroType, heroQuality } = HeroData.getHeroCfg(id)!;
    const fits =
      HeroQualityToColorArr[heroQuality] <= best &&
      careers.filter((career) => career === heroType).length < sameFormationCareerNum;
    if (fits) careers.push(heroType);
    return fits;
  });
  const heroIdList = team.slice(0, Math.min(TeamMaxHeroNum, 4 + Math.floor(mainLevel / 8)));
  for (const id of heroIdList)
    player.set(Heroes.at(id), {
      mId: id,
      heroStar: 1 + Math.floor(mainLevel / 7),
      heroPiece: 0,
      force: 0,
    });
  for (const camp of [1, 2, 3, 4, 5])
    player.set(Camps.at(camp), { campLevel: 1 + Math.floor(mainLevel * 0.9) });
  player.set(Level.passed, mainLevel);
  if (mainLevel > 18) player.set(Tower.top, Math.floor((mainLevel - 16) / 2));
  player.set(Teams.at(0), { ...teamOf(player, 0), heroIdList });
  player.profile.level = 1 + Math.floor(mainLevel / 2);
  const [face] = heroIdList.filter((id) => HeroData.getHeroCfg(id)!.heroQuality >= 4);
  if (face) player.profile.headPortrait = `${HEAD}${1000 + face}`;
  dress(player, mainLevel);
  updatePower(player);
}

/** What one wears when one has come that far. */
function dress(player: Player, mainLevel: number): void {
  if (isOpen(player, ModuleId.RoleEquip))
    for (const { id, type } of rowsOf('equipItems').filter(
      (row) => row.quality === 1 + Math.floor(mainLevel / 14),
    )) {
      player.set(Equips.at(type), { mId: id, wearState: 1 });
      player.set(Slots.at(type), {
        equipmentId: type,
        equipmentType: type,
        equipmentLevel: 1 + Math.floor(mainLevel / 3),
      });
    }
  if (!isOpen(player, ModuleId.Fashion)) return;
  const outfits = rowsOf('fashionBasicSetting');
  const { id } = outfits[player.uid % outfits.length];
  player.set(Fashions.at(id), { mId: id });
  player.profile.fashionId = id;
}

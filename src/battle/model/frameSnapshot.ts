interface Position {
  x: number;
  y: number;
}
export interface SkillSnapshot {
  id: number;
  level: number;
  awaken: number;
  params: string;
  isRunning: boolean;
}
export interface RoleSnapshot {
  id: number;
  defineId: number;
  pos: Position;
  speed: number;
  dir: number;
  lockId: number;
  isAlive: boolean;
  prop: Record<string, number>;
  skills: number[];
  skillInfos: Record<number, SkillSnapshot>;
}
interface SkillItemSnapshot {
  id: number;
  defineId: number;
  pos: Position;
  speed: number;
  dir: number;
  type: number;
}
/** State of the battle in one tick, for comparing two runs. */
export interface FrameSnapshot {
  frameIndex: number;
  roles: Record<number, RoleSnapshot>;
  /** Bullets and snares by ID. */
  bullets: Record<number, SkillItemSnapshot>;
}

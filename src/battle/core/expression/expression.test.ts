import { describe, expect, it } from 'vitest';
import { ExpressionCalculator, slotOf } from './index';
import { exposeToScripts } from './scriptAccess';

const evaluate = (text: string, values: Record<string, any> = {}): any => {
  const variables = new Map(Object.entries(values).map(([name, value]) => [slotOf(name), value]));
  return ExpressionCalculator.parse(text)({
    read: (slot) => variables.get(slot),
    write: (slot, value) => void variables.set(slot, value),
  });
};

class Hero {
  hp = 7;
  secret = 1;
  getInfo(): Hero {
    return this;
  }
}
exposeToScripts(Hero, ['getInfo'], ['hp']);

describe('expressions', () => {
  it.each([
    ['a != b == c', { a: 1, b: 2, c: 3 }, true],
    ['!!a', { a: 1 }, true],
    ['a;b', { a: 1, b: 2 }, 2],
    ['a;', { a: 1 }, 1],
    ['1.5e3+0x1F', {}, 1531],
    ['"ab"+1', {}, 'ab1'],
    ['a + (a = 5)', { a: 1 }, 10],
    ['a-- - 1', { a: 3 }, 2],
    ['a = b = 3;a+b', {}, 6],
    ['a?.b', {}, null],
    ['f(x, x = 1)', { x: 0, f: (a: number, b: number) => a * 10 + b }, 11],
    ['-a*2+10%4', { a: 3 }, -4],
    ['list[1].x', { list: [0, { x: 4 }] }, 4],
    ['hero.getInfo().hp -= 2', { hero: new Hero() }, 5],
    ['null==a&&a!=0', {}, true],
    ['1-(2-3)*4/2', {}, 3],
    ['a != null && a.b == 2', {}, false],
    ['x=1;l[x]+=l[x-1]+(x=0);l[1]*10+x', { l: [2, 3] }, 50],
  ])('%s', (text, values, result) => expect(evaluate(text, values)).toBe(result));

  it('runs both sides of a logical operator if the right one has side effects', () => {
    let calls = 0;
    const random = (): number => ++calls;
    expect(evaluate('false&&random()', { random })).toBe(false);
    expect(evaluate('true||random()', { random })).toBe(true);
    expect(calls).toBe(2);
  });

  it.each([
    ['', 'return required!'],
    ['- -a', '340need at least 1 param!'],
    ['a, b', ', need function call!( required!'],
    ['f() = 1', 'a.b/a[b]=c missing a or b'],
    ['1 = 2', 'a ?= b a need to be var!'],
    ['1e5', 'value value need operator!'],
    ['a ? b : c', 'scan token fail!? b : c'],
    ['(a', "[ or ( can't reduce!"],
    [';a', 'value stack not balance!'],
    ['a.b', '"b" of null or undefined'],
    ['a?.b=1', 'a.b/a[b]=c missing a or b'],
    ['f+1', 'an object is not a number'],
  ])('refuses %s', (text, message) => expect(() => evaluate(text, { f: () => 1 })).toThrow(message));

  it('lets scripts access only the exposed members of a class', () => {
    const hero = new Hero();
    for (const text of [
      'hero.secret',
      'hero.constructor',
      'hero.secret=1',
      'f.call',
      'list.push(1)',
      'data.__proto__=hero',
    ])
      expect(() => evaluate(text, { hero, f: () => 1, list: [], data: {} }), text).toThrow();
    expect(evaluate('data.constructor', { data: {} })).toBeUndefined();
  });
});

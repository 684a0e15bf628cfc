import { afterEach, describe, expect, test } from 'vitest';
import { Variable } from './Variable';

afterEach(() => {
  Variable.unsetText = '';
});

describe('a variable', () => {
  test.each<[value: string | number | boolean, number: number, text: string, boolean: boolean]>([
    [12.5, 12.5, '12.5', true],
    [0, 0, '0', false],
    ['12 coins', 12, '12 coins', true],
    ['coins', 0, 'coins', true],
    ['', 0, '', false],
    ['0', 0, '0', false],
    ['false', 0, 'false', false],
    [true, 1, 'true', true],
    [false, 0, 'false', false],
  ])('%j reads as every type', (value, number, text, boolean) => {
    const variable = new Variable();
    variable.setValue(value);
    expect([variable.getAsNumber(), variable.getAsString(), variable.getAsBoolean()]).toEqual([
      number,
      text,
      boolean,
    ]);
  });

  test('that was never set reads as the default string that its game was made for', () => {
    expect([new Variable().getAsNumber(), new Variable().getAsString()]).toEqual([0, '']);
    Variable.unsetText = '0';
    expect(new Variable().getAsString()).toBe('0');
  });

  test('creates children on access, and keeps them as one document', () => {
    const player = new Variable();
    player.getChild('name').setString('Ada');
    player.getChild('items').castTo('array');
    player.getChild('__proto__').setNumber(1);
    expect(player.toJson()).toBe('{"name":"Ada","items":[],"__proto__":1}');
    const copy = new Variable();
    expect(copy.fromJson(player.toJson())).toBe(true);
    expect(copy.toJson()).toBe(player.toJson());
    expect(copy.fromJson('{"name":')).toBe(false);
    expect(copy.getChild('name').getAsString()).toBe('Ada');
  });

  test('turns into a list or a structure without losing its elements', () => {
    const variable = new Variable({ type: 'array', children: [{ value: 'a' }, { value: 2 }] });
    variable.castTo('structure');
    expect(variable.toJson()).toBe('{"0":"a","1":2}');
    variable.castTo('array');
    expect(variable.toJson()).toBe('["a",2]');
  });
});

test('missing children that are held at the same time all join their parent when written to', () => {
  const hit = new Variable();
  const [x, y] = ['x', 'y'].map((name) => hit.getChild('points').getChildAt(1).getChild(name));
  expect(hit.toObject()).toBe(0);
  x!.setNumber(3);
  y!.setString('4');
  expect(hit.toObject()).toEqual({ points: [0, { x: 3, y: '4' }] });
});

test('a value that is nested so deeply that reading it would fail is cut off', () => {
  const levels = 4000;
  const variable = new Variable();
  variable.fromObject(JSON.parse('{"a":'.repeat(levels) + 1 + '}'.repeat(levels)));
  expect(variable.toJson().length).toBeLessThan(levels);
});

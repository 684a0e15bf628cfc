import { BoxGeometry, Group, Mesh, Vector3 } from 'three';
import { describe, expect, test } from 'vitest';
import { fitModel, type ModelContent } from './fitModel';

/** 2 wide, 4 high, 1 deep, with Y going up. It is on its origin, which is at its left. */
function makeFigure(): Group {
  const body = new Mesh(new BoxGeometry(2, 4, 1));
  body.position.set(1, 2, 0);
  return new Group().add(body);
}
const unturned: ModelContent = { width: 100, height: 100, depth: 100, rotationX: 0 };
const round = (vector: Vector3) => vector.toArray().map((value) => Math.round(value * 100) / 100 + 0);

describe('a model', () => {
  // Parts of the box, from its left, its top and the side away from the viewer.
  test.each([
    ['ModelOrigin', [0, 1, 0.5]],
    ['of an unknown name', [0, 1, 0.5]],
    ['ObjectCenter', [0.5, 0.5, 0.5]],
    ['CenteredOnZ', [0, 1, 0.5]],
    ['BottomCenterZ', [0.5, 0.5, 0]],
    ['BottomCenterY', [0.5, 1, 0.5]],
    ['TopLeft', [0, 0, 0]],
  ])('has its origin at %s', (originLocation, origin) => {
    expect(round(fitModel(makeFigure(), { ...unturned, originLocation }).origin)).toEqual(origin);
  });

  test('fills a box of the size 1 around its center, with its head at the top', () => {
    const { matrix } = fitModel(makeFigure(), { ...unturned, centerLocation: 'ObjectCenter' });
    expect(round(new Vector3(2, 4, 0.5).applyMatrix4(matrix))).toEqual([0.5, -0.5, 0.5]);
    expect(round(new Vector3(0, 0, -0.5).applyMatrix4(matrix))).toEqual([-0.5, 0.5, -0.5]);
  });

  test.each([
    ['keeps its proportions inside the size it is given', { keepAspectRatio: true }, [50, 100, 25]],
    ['is stretched otherwise', { keepAspectRatio: false }, [100, 100, 100]],
    ['is measured as it is turned', { keepAspectRatio: true, rotationX: 90 }, [50, 25, 100]],
  ])('%s', (_, content, size) => {
    expect(round(fitModel(makeFigure(), { ...unturned, ...content }).size)).toEqual(size);
  });

  test('that is flat is stretched along its other sides only', () => {
    const sheet = new Group().add(new Mesh(new BoxGeometry(2, 4, 0)));
    const { size, matrix } = fitModel(sheet, { ...unturned, keepAspectRatio: true });
    expect(round(size)).toEqual([50, 100, 0]);
    expect(matrix.elements.every(Number.isFinite)).toBe(true);
  });
});

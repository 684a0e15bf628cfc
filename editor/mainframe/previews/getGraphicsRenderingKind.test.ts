// @vitest-environment happy-dom

import { beforeEach, expect, it, vi } from 'vitest';

const getGraphicsCardVendors = vi.fn();
vi.mock('@foundation/optionalRequire', () => ({
  optionalRequire: () => ({ promises: { getGraphicsCardVendors } }),
}));
beforeEach(() => {
  vi.resetModules();
  vi.spyOn(console, 'warn').mockReturnValue();
});

const [intel, nvidia] = [0x8086, 0x10de];

it.each([
  ['ANGLE (Google, Vulkan (SwiftShader Device), swiftshader)', [intel], 'software-rendering'],
  ['ANGLE (Intel, Mesa Intel(R) UHD Graphics 620, OpenGL 4.6)', [intel, nvidia], 'integrated-graphics-card'],
  ['ANGLE (Intel, Mesa Intel(R) UHD Graphics 620, OpenGL 4.6)', [intel], null],
  ['ANGLE (NVIDIA, NVIDIA GeForce RTX 3060)', [intel, nvidia], null],
  ['ANGLE (Intel, Intel(R) Iris(R) Xe Graphics)', new Error('no answer'), null],
])('"%s" with the GPUs of %j is %s', async (rendererName, cards, kind) => {
  const context = { RENDERER: 1, getExtension: () => null, getParameter: () => rendererName };
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockReturnValue(context as never);
  getGraphicsCardVendors.mockImplementation(async () => {
    if (cards instanceof Error) throw cards;
    return cards;
  });
  const { getGraphicsRenderingKind } = await import('./getGraphicsRenderingKind');
  expect(await getGraphicsRenderingKind()).toBe(kind);
});

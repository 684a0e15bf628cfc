import { makeShaderFilter, registerFilter } from '@runtime/pixi';

/** An effect that is one shader expression of `color`, its `luma` and the number parameters. */
export function registerColorEffect(
  name: string,
  defaults: Record<string, number>,
  expression: string,
): void {
  const code = `vec3 shade(vec3 color, float alpha) { float luma = getLuma(color); return ${expression}; }`;
  registerFilter(`Effects::${name}`, () => {
    const { filter, uniforms } = makeShaderFilter(defaults, code);
    return { filter, apply: ({ numbers }) => Object.assign(uniforms, numbers) };
  });
}

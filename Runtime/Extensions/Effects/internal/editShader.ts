import { type Filter, GlProgram } from 'pixi.js';

/** Replaces statements in the fragment shader of a filter of the collection, before it is first used. */
export function editShader<Type extends Filter>(filter: Type, replacements: Record<string, string>): Type {
  let { vertex = '', fragment = '' } = filter.glProgram;
  for (const [statement, replacement] of Object.entries(replacements)) {
    if (!fragment.includes(statement)) throw new Error(`The shader of a filter has no "${statement}".`);
    fragment = fragment.replace(statement, replacement);
  }
  filter.glProgram = GlProgram.from({ vertex, fragment });
  return filter;
}

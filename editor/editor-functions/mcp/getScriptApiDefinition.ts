/*
 * Writes TypeScript declarations for the functions that a script can call, from the same
 * definitions as the tools. The functions are filtered by name, then each becomes a doc comment
 * with a one-sentence summary and a `declare function` line whose types come from its schema. They
 * follow the fixed introduction, separated by blank lines.
 */
import { editorFunctions } from '../editorFunctions';
import { formatType } from '../model/checkArguments';
import { listEditorFunctions } from '../runEditorFunctionCalls';

const introduction = `/*
 * The \`js_code\` of \`run_script\` is the body of an async function in strict mode. It sees the functions below (also as
 * members of \`functions\`), \`console\`, and the built-in objects of JavaScript. Their arguments are those of the tools of
 * the same names, whose schemas describe each field.
 *
 *   const { tests } = await change_gameplay_tests({
 *     scope: { type: 'project' },
 *     changes: [{ test_name: 'Old', delete_this_test: true }],
 *   });
 *   return tests.map((test) => test.test_name);
 *
 * Await every call: they can't run in parallel. A failed call throws a FunctionCallFailedError, and what was done
 * before stays applied. A script is stopped at its 601st call, or after 10 s without a call.
 */

interface Result {
  success: true;
  message?: string;
  /** The items that were skipped, one per line. */
  warnings?: string;
  nothingChanged?: true;
}

declare const console: Record<'log' | 'info' | 'warn' | 'error', (...values: unknown[]) => void>;`;

/** Generated from the tools, so it is never out of date. By default, it has all functions. */
export function getScriptApiDefinition(names?: readonly unknown[]): string {
  // Names that match no function are ignored, and an empty array gives the introduction alone.
  const declarations = listEditorFunctions()
    .filter(({ name, callableFromScript }) => callableFromScript && (names?.includes(name) ?? true))
    .map(({ name }) => {
      const { description, inputSchema, returns } = editorFunctions[name]!;
      // Splits at the white space after a full stop and keeps the first part: "Adds a scene. Needs
      // a name." becomes "Adds a scene."
      const [summary] = description.split(/(?<=\.)\s/);
      const result = returns ? `Result & ${returns}` : 'Result';
      return `/** ${summary} */\ndeclare function ${name}(args: ${formatType(inputSchema)}): Promise<${result}>;`;
    });
  return `${[introduction, ...declarations].join('\n\n')}\n`;
}

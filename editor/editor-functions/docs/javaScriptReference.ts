/** Cuts the game runtime's typings into declarations that can be asked for by name. */
import { findClosestName } from '@foundation/text/findClosestName';

/**
 * Anchored at the first column, so an indented line never starts a declaration. Group 1 is the
 * name it is filed under.
 */
const declarationStart = /^(?:export )?(?:abstract )?(?:class|interface|type|const|function|namespace) (\w+)/;
/**
 * Modifiers need a space after them to be skipped: `static get x` yields `x`, while a method
 * written `get(` is itself named `get`.
 */
const memberStart = /^\s*(?:(?:export|const|function|static|readonly|abstract|get|set) )*(\w+)/;

/** Splits lines into statements, each with the comment before it. `getName` tells the lines that start one. */
function splitStatements(lines: string[], getName: (line: string) => string | undefined) {
  const statements = new Map<string, string[]>();
  let comment: string[] = [];
  let current: string[] = [];
  let depth = 0;
  for (const line of lines) {
    // Comment lines skip the brace count below, so a `{` inside a comment can't shift the depth.
    // Outside a statement they wait for the next line; inside one they stay where they are.
    if (/^\s*(\/\*\*|\*)/.test(line)) {
      (depth === 0 ? comment : current).push(line);
      continue;
    }
    if (depth === 0) {
      const name = getName(line);
      // A repeated name, such as an overload, goes on in the same list. A line without a name gets
      // a throwaway list, which drops it together with the comment that waited for it.
      current = (name && statements.get(name)) || [];
      if (name) statements.set(name, current);
      current.push(...comment);
      comment = [];
    }
    current.push(line);
    // `class A {` gives 0 + 2 - 1 = 1 and its `}` gives 1 + 1 - 2 = 0. The `}` left over from a
    // removed `declare namespace` line would give -1, so the depth is held at 0.
    depth = Math.max(0, depth + line.split('{').length - line.split('}').length);
  }
  return statements;
}

function parseTypings(typings: string): Map<string, string[]> {
  const lines = typings
    .replace(/^ *(\/\*\*(?:(?!\*\/)[\s\S])*\*\/\n *)?(#private|private |protected )[^\n]*;\n/gm, '')
    .split('\n')
    .filter((line) => !line.startsWith('declare namespace'));
  return splitStatements(lines, (line) => declarationStart.exec(line)?.[1]);
}

function readDeclaration(declarations: Map<string, string[]>, path: string): string {
  const [name = '', memberName] = path.replace(/^vnrt\./, '').split('.');
  const lines = declarations.get(name);
  if (!lines) {
    const closest = findClosestName(name, declarations.keys());
    // A bare member name such as `setX` is looked up among the members that each declaration has
    // itself, so the hint names the declaring class and not its subclasses. These hints win over
    // the closest spelling.
    const owners = [...declarations]
      .filter(([, each]) => getMembers(each).has(name))
      .map(([owner]) => `${owner}.${name}`);
    const hints = owners.length > 0 ? owners.join(', ') : closest;
    return `// There is no \`vnrt.${name}\`. ${hints ? `Did you mean ${hints}?` : 'Call without `names` for the list.'}`;
  }
  if (!memberName) return lines.join('\n');
  const members = getAllMembers(declarations, lines);
  const member = members.get(memberName);
  return member
    ? [`// In ${name}:`, ...member].join('\n')
    : `// ${name} has no member \`${memberName}\`. It has: ${[...members.keys()].join(', ')}.`;
}

/** With those of its base classes. */
function getAllMembers(declarations: Map<string, string[]>, lines: string[]): Map<string, string[]> {
  // The `m` flag is needed because the comment lines come before the `class` line.
  const baseName = /^(?:export )?(?:abstract )?class \w+ extends (\w+)/m.exec(lines.join('\n'))?.[1];
  const base = declarations.get(baseName ?? '');
  // Own members come last, so an override replaces the lines of its base while keeping the base's
  // place in the order.
  return new Map([...(base ? getAllMembers(declarations, base) : []), ...getMembers(lines)]);
}

function getMembers(lines: string[]): Map<string, string[]> {
  // Starts after the declaring line, past any comment, and leaves out the closing brace, so
  // members are split from depth 0. A declaration of one line has an empty body and no members.
  const body = lines.slice(lines.findIndex((line) => declarationStart.test(line)) + 1, -1);
  return splitStatements(body, (line) => memberStart.exec(line)?.[1]);
}

/** `names` are declarations (`RuntimeObject`) or their members (`RuntimeObject.setX`). None lists what there is. */
export function readJavaScriptReference(typings: string, names: readonly string[]): string {
  const declarations = parseTypings(typings);
  if (names.length > 0) return names.map((name) => readDeclaration(declarations, name)).join('\n\n');
  return `A \`js\` event gets \`runtimeScene\` (RuntimeScene), \`objects\` (RuntimeObject[], with \`js(Object)\`) and, in functions, \`eventsFunctionContext\` (EventsFunctionContext). The global \`vnrt\` declares: ${[...declarations.keys()].join(', ')}.`;
}

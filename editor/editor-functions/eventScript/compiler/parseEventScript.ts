/** Parses EventScript into a tree, without looking at any project. Never throws: problems are returned by line. */
import { eventTypes } from '@core/tables/eventTypes';
import { closesCode, codeDelimiter, codeOpening, omissionComment, splitLines } from '../syntax';
import {
  type Header,
  type InstructionNode,
  parseAction,
  parseHeader,
  parseLocalVariable,
  type SerializedVariable,
} from './parseStatements';
import { LineError, maxNesting, removeComment } from './scanLine';

export interface Problem {
  /** From 1. */
  line: number;
  message: string;
}

/**
 * One event of the tree, with its sub-events in `events`. The event and each action keep their own
 * line, so that problems found later can still be placed in the script.
 */
export interface EventNode extends Header {
  line: number;
  disabled: boolean;
  variables: SerializedVariable[];
  actions: (InstructionNode & { line: number })[];
  events: EventNode[];
}

export interface ParsedScript {
  events: EventNode[];
  problems: Problem[];
  /** The lines of the comments that a reading puts in place of events that it doesn't show. */
  omissionLines: number[];
}

/** An event whose body is being read. The outermost stands for the script itself. */
interface Block {
  node: EventNode;
  /** The indentation of its header. */
  indent: number;
  /**
   * Set by the first line of the body, and binding for the lines after it. While it is undefined
   * the body counts as empty.
   */
  bodyIndent?: number;
  /** Its header has a problem, so what its body lacks or holds isn't worth another. */
  isBroken?: boolean;
}

const makeNode = (header: Header, line: number, disabled = false): EventNode => ({
  ...header,
  line,
  disabled,
  variables: [],
  actions: [],
  events: [],
});

/**
 * Counts characters, so a tab is worth one, the same as a space.
 */
const getIndent = (line: string) => line.length - line.trimStart().length;

/**
 * Goes through the lines once with a stack of open blocks. Each statement first closes the blocks
 * that it isn't inside, then joins the one on top. A line with a problem is recorded and reading
 * goes on, so one call can report many problems, and `events` then holds what could be read.
 */
export function parseEventScript(script: string): ParsedScript {
  const lines = splitLines(script);
  const problems: Problem[] = [];
  const omissionLines: number[] = [];
  // The indentation of -1 keeps the root on the stack, since no line is indented by less than 0.
  // Being a group, it refuses actions and local variables at the outermost level.
  const root: Block = { node: makeNode({ type: eventTypes.group, fields: {} }, 0), indent: -1 };
  const blocks = [root];
  let index = 0;

  // Closes the blocks whose header is indented as far as this line or further, and returns the
  // parent. With headers at 0 and 2, a line at 2 closes the second and belongs to the first.
  // Whether a body was empty is known only at this moment.
  function closeBlocks(indent: number): Block {
    while (blocks.at(-1)!.indent >= indent) {
      const { node, bodyIndent, isBroken } = blocks.pop()!;
      if (bodyIndent === undefined && !isBroken)
        problems.push({
          line: node.line,
          message: 'The event is empty. Indent its actions and sub-events below it, or write `pass` there.',
        });
    }
    return blocks.at(-1)!;
  }

  function readCode([opening, disabled, objects = '']: RegExpExecArray, indent: number): EventNode {
    const first = index;
    const rest = lines[first]!.slice(opening.length).trim();
    if (rest && !rest.startsWith('#'))
      throw new LineError(`The code starts on the line after \`js ${codeDelimiter}\`.`);
    // Moves the `index` of the main loop to the closing line, so that the code isn't read as
    // statements. Stepping before testing keeps the opening line from being taken for the end.
    // Without an end, `index` reaches the length and the main loop stops too.
    do index++;
    while (index < lines.length && !closesCode(lines[index]!));
    if (index === lines.length)
      throw new LineError(`The code has no end: close it with ${codeDelimiter} on a line of its own.`);
    // Removes the header's indentation, or less where a line has less: with a header at 4, a line
    // indented by 6 keeps 2, and one indented by 2 keeps none.
    const code = lines.slice(first + 1, index).map((line) => line.slice(Math.min(indent, getIndent(line))));
    const fields = { inlineCode: code.join('\n'), parameterObjects: objects.trim() };
    return makeNode({ type: eventTypes.jsCode, fields }, first + 1, !!disabled);
  }

  function readBodyLine({ node }: Block, text: string): void {
    const isLocal = /^local\s/.test(text);
    const statement = isLocal ? parseLocalVariable(text) : parseAction(text);
    if (node.type === eventTypes.group)
      throw new LineError(
        `${isLocal ? 'A local variable' : 'An action'} belongs to an event: indent it below \`always:\` or \`if Condition():\`.`,
      );
    // Only actions have `args`, which tells them from local variables.
    if ('args' in statement) {
      // `every` is also true for an empty list, hence the test of the length. If nothing but
      // comments stand before the action, the message can name the real cause.
      if (node.events.length > 0 && node.events.every(({ type }) => type === eventTypes.comment))
        throw new LineError(
          'A `comment` is an event, and actions must stand before the events in theirs. Put it above the event, or write `# ...`.',
        );
      if (node.events.length > 0)
        throw new LineError(
          "An event's actions run before its sub-events, and must stand before them. To run this one afterwards, indent it below an `always:` sub-event.",
        );
      node.actions.push({ ...statement, line: index + 1 });
    } else if (
      [node.fields.loopIndexVariable, ...node.variables.map(({ name }) => name)].includes(statement.name)
    )
      throw new LineError(`The event already has a local variable called "${statement.name}".`);
    else node.variables.push(statement);
  }

  function readStatement(parent: Block, line: string, indent: number): void {
    // Tested on the raw line, before comments are removed, because what follows the opening is
    // judged by `readCode`.
    const opening = codeOpening.exec(line);
    if (opening) {
      parent.node.events.push(readCode(opening, indent));
      return;
    }
    const text = removeComment(line);
    // Nothing to add: the main loop has already set the indentation of the body, so the event no
    // longer counts as empty.
    if (text === 'pass') return;
    const enabledText = text.replace(/^disabled\s+/, '');
    const header = parseHeader(enabledText);
    if (!header) {
      if (enabledText !== text) throw new LineError('Only whole events can be `disabled`.');
      readBodyLine(parent, text);
      return;
    }
    if (blocks.length > maxNesting) throw new LineError('Events are nested too deeply.');
    const node = makeNode(header, index + 1, enabledText !== text);
    parent.node.events.push(node);
    // Comments and links have no body, so they open no block. A deeper line below one is reported
    // for its indentation.
    if (header.type !== eventTypes.comment && header.type !== eventTypes.link) blocks.push({ node, indent });
  }

  for (; index < lines.length; index++) {
    const line = lines[index]!;
    const indent = getIndent(line);
    if (line.trim() === '') continue;
    // Comments are skipped before any block is closed, so their indentation doesn't matter.
    if (line[indent] === '#') {
      if (!omissionComment.test(line)) continue;
      omissionLines.push(index + 1);
      // It is all the body that an event with collapsed sub-events has.
      if (indent > blocks.at(-1)!.indent) blocks.at(-1)!.bodyIndent ??= indent;
      continue;
    }
    const parent = closeBlocks(indent);
    parent.bodyIndent ??= indent;
    // Kept now, because `readCode` can move `index` before it throws, and the problem belongs to
    // the opening line.
    const lineNumber = index + 1;
    // The line is still read as part of the same parent, so its own problems show up in the same
    // pass.
    if (indent !== parent.bodyIndent)
      problems.push({
        line: lineNumber,
        message: `The line is indented by ${indent}, but the others of its level by ${parent.bodyIndent}. Only a line that ends with a colon opens a deeper level.`,
      });
    try {
      readStatement(parent, line, indent);
    } catch (error) {
      if (!(error instanceof LineError)) throw error;
      problems.push({ line: lineNumber, message: error.message });
      // It may have been meant as a header: the lines below it are still checked, as the body of a throwaway event.
      const node = makeNode({ type: eventTypes.standard, fields: {} }, lineNumber);
      blocks.push({ node, indent, isBroken: true });
    }
  }
  // Closes what the end of the script leaves open, so that an empty last event is reported too.
  closeBlocks(0);
  // An empty event is noticed lines after its header but reported at the header, so the problems
  // don't arise in order.
  problems.sort((one, other) => one.line - other.line);
  return { events: root.node.events, problems, omissionLines };
}

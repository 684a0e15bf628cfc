import type { BaseEvent, EventsList, Instruction, ProjectScopedContainers, Variable } from '@core/library';
import { eventTypes } from '@core/tables/eventTypes';
import { isValidElseEvent } from '@editor/project/events/elseEvents';
import { getInstructionMetadata } from '@editor/project/events/getInstructionMetadata';
import { unserializeFromJSObject } from '@editor/project/serialization/serialization';
import { logicConditionTypes } from '../../docs/signatures';
import { buildEvents, restoreUnwrittenDetails } from './buildEvents';
import { completeInstruction, declareIterators } from './completeEvents';
import { findEventProblems, findInstructionProblems } from './findProblems';
import type { PlannedAdditions } from './PlannedAdditions';
import type { EventNode, Problem } from './parseEventScript';

interface InstructionPlace {
  line: number;
  isCondition: boolean;
  /** It stood in the replaced events as it is. */
  isKept: boolean;
  containers: ProjectScopedContainers;
}

interface Visitor {
  /** `list` and `index` are where the event stands. */
  event(
    event: BaseEvent,
    line: number,
    containers: ProjectScopedContainers,
    list: EventsList,
    index: number,
  ): void;
  instruction(instruction: Instruction, place: InstructionPlace): void;
}

/** Finding what was meant searches the whole documentation, so a script full of errors isn't checked to its end. */
const maxProblems = 20;

/** The events of a parsed script, with the lines that they came from. Call `delete` when done. */
export class CompiledScript {
  readonly events: EventsList = new vn.EventsList();
  private kept = new Set<Instruction>();
  /** The event whose sub-events stay: the first one of the script gets them. */
  private replaced?: BaseEvent;

  /** @param enclosingEvents those whose local variables the script sees, outermost first */
  constructor(
    private readonly nodes: readonly EventNode[],
    private readonly additions: PlannedAdditions,
    private readonly enclosingEvents: readonly BaseEvent[] = [],
  ) {
    unserializeFromJSObject(this.events, buildEvents(nodes));
  }

  keepDetailsOf(replaced: BaseEvent, includeSubEvents: boolean): void {
    this.kept = restoreUnwrittenDetails(this.events.events, replaced, includeSubEvents);
    if (!includeSubEvents) this.replaced = replaced;
  }

  /** Run it for actions first, since those tell best what a new variable is. */
  complete(kind: 'actions' | 'conditions'): void {
    this.walk({
      event: (event, _line, containers) => declareIterators(event, containers),
      instruction: (instruction, { isCondition, isKept, containers }) => {
        if (isKept || isCondition !== (kind === 'conditions')) return;
        const metadata = getInstructionMetadata(instruction.type, isCondition);
        completeInstruction(instruction, metadata, isCondition, { containers, additions: this.additions });
      },
    });
  }

  /**
   * The problems of instructions that the script leaves as they were are only warnings: they mustn't stand in the way
   * of an edit.
   *
   * @param canStartWithElse whether the script goes right after an `if`
   */
  check(canStartWithElse: boolean): { problems: Problem[]; warnings: Problem[] } {
    const problems: Problem[] = [];
    const warnings: Problem[] = [];
    const message = this.findProblemOfKeptSubEvents();
    if (message) problems.push({ line: this.nodes[0]!.line, message });
    this.walk({
      event: (event, line, containers, list, index) => {
        const messages = findEventProblems(event, containers);
        const isFirst =
          list === this.events && list.events.slice(0, index).every((each) => !each.isExecutable());
        if (event.type === eventTypes.else && !(isFirst ? canStartWithElse : isValidElseEvent(list, index)))
          messages.push('`else` must follow an `if` or `else if` event of the same level.');
        const [condition, next] = event.conditions?.instructions ?? [];
        if (next && condition?.type === logicConditionTypes.once && !this.kept.has(condition))
          messages.push('Write `once` last: it is true when the conditions before it have just become true.');
        problems.push(...messages.map((message) => ({ line, message })));
      },
      instruction(instruction, { line, isCondition, isKept, containers }) {
        const found = isKept ? warnings : problems;
        if (found.length >= maxProblems) return;
        for (const message of findInstructionProblems(instruction, isCondition, containers, isKept))
          found.push({ line, message });
      },
    });
    return { problems, warnings };
  }

  delete(): void {
    this.events.delete();
  }

  /** The sub-events that stay may use local variables of the replaced event. */
  private findProblemOfKeptSubEvents(): string | undefined {
    const { replaced } = this;
    const [first] = this.events.events;
    const isKept = ({ name, type }: Variable) => first?.variables?.find(name)?.type === type;
    if (!replaced?.variables || !first || replaced.variables.variables.every(isKept)) return undefined;
    const findProblems = (parent: BaseEvent) => {
      const problems: string[] = [];
      const visitor: Visitor = {
        event: (event, _line, containers) => problems.push(...findEventProblems(event, containers)),
        instruction: (instruction, { isCondition, containers }) =>
          problems.push(...findInstructionProblems(instruction, isCondition, containers)),
      };
      this.walk(visitor, replaced.subEvents, [], [...this.enclosingEvents, parent]);
      return problems;
    };
    const formerProblems = new Set(findProblems(replaced));
    const problem = findProblems(first).find((each) => !formerProblems.has(each));
    return (
      problem &&
      `Its sub-events stay, and need a local variable or loop index that is gone. Keep it, or use \`replace_entire_event_and_sub_events\`. ${problem}`
    );
  }

  /** Skips disabled events, as the editor's diagnostics do. */
  private walk(
    visitor: Visitor,
    events = this.events,
    eventNodes = this.nodes,
    enclosingEvents = this.enclosingEvents,
  ): void {
    const within = (outer: ProjectScopedContainers, event: BaseEvent) =>
      vn.ProjectScopedContainers.makeNewProjectScopedContainersWithLocalVariables(outer, event);
    const walkInstruction = (instruction: Instruction, place: InstructionPlace) => {
      const own = { ...place, isKept: place.isKept || this.kept.has(instruction) };
      visitor.instruction(instruction, own);
      for (const inner of instruction.subInstructions?.instructions ?? []) walkInstruction(inner, own);
    };
    const walkList = (list: EventsList, nodes: readonly EventNode[], outer: ProjectScopedContainers) =>
      list.events.forEach((event, index) => {
        if (event.disabled) return;
        const node = nodes[index];
        const line = node?.line ?? 0;
        const containers = within(outer, event);
        const place = { line, isCondition: true, isKept: false, containers };
        visitor.event(event, line, containers, list, index);
        for (const conditions of [event.whileConditions, event.conditions])
          for (const condition of conditions?.instructions ?? []) walkInstruction(condition, place);
        for (const [at, action] of event.actions?.instructions.entries() ?? [])
          walkInstruction(action, { ...place, line: node?.actions[at]?.line ?? line, isCondition: false });
        walkList(event.subEvents, node?.events ?? [], containers);
      });
    walkList(events, eventNodes, enclosingEvents.reduce(within, this.additions.containers));
  }
}

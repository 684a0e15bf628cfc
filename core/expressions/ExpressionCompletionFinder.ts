/*
 * Finds what could be typed at a caret in an expression. The walk over the parsed expression picks
 * the innermost value at the caret, together with its place, which says what type is expected
 * there. A Completion made for that one value then collects descriptions according to the kind of
 * syntax and the part of it that holds the caret, and sorts them by how well they match the typed
 * name. Names known here become completions of their own; behaviors, functions and texts are
 * described by a prefix, for the caller to list.
 */
import { Vector } from '../binding/collections';
import { ParameterMetadata } from '../metadata/ParameterMetadata';
import type { Platform } from '../metadata/Platform';
import { isNameSafe } from '../model/names';
import type { Variable } from '../model/variables/Variable';
import { VariablesContainer } from '../model/variables/VariablesContainer';
import type { ExpressionNode } from '../parser/ExpressionNode';
import {
  type CallSyntax,
  type Name,
  type PathSyntax,
  type Span,
  type Syntax,
  writeChildStep,
} from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { familyOf } from '../tables/valueTypes';
import { ExpressionCompletionDescription } from './ExpressionCompletionDescription';
import { plainType } from './ExpressionTypeFinder';
import { lonePlace, type ValuePlace } from './names';
import {
  findVariable,
  namesIn,
  resolveCall,
  resolveRoot,
  variablesContainersFor,
  variablesContainersOfferedFor,
} from './resolve';
import { walkExpression } from './walkExpression';

const Description = ExpressionCompletionDescription;

export class ExpressionCompletionFinder {
  /** The completions after the character at a position. */
  static getCompletionDescriptionsFor(
    _platform: Platform,
    containers: ProjectScopedContainers,
    rootType: string,
    extraInfo: string,
    rootObjectName: string,
    { expression }: ExpressionNode,
    position: number,
  ): Vector<ExpressionCompletionDescription> {
    const { text } = expression;
    // Turns the character's position into the gap behind it, at most the end of the text. For "Sc"
    // with position 1 the caret is 2.
    const caret = Math.min(position + 1, text.length);
    let found: { syntax: Syntax; place: ValuePlace } | undefined;
    // The root value has no function around it, so its place is built from the arguments alone.
    const root = lonePlace(rootType, extraInfo, rootObjectName);
    walkExpression(expression, root, containers, {
      // The last one that fits is the innermost.
      value: (syntax, place) => {
        // A filled value needs the caret behind its first character: in "1 + (Sc * 2)" the name
        // spans 5 to 7, so carets 6 and 7 fit and 5 doesn't. An empty value also fits when only
        // white space lies between the caret and it.
        if (isAt(syntax, caret, text)) found = { syntax, place };
      },
    });
    if (!found) return new Vector();
    return new Vector(new Completion(containers, found.place, caret).describe(found.syntax));
  }
}

/** Whether the caret is in this node. */
const isAt = ({ kind, start, end }: Syntax, caret: number, text: string): boolean =>
  kind === 'empty' ? caret <= start && text.slice(caret, start).trim() === '' : start < caret && caret <= end;

/**
 * Both ends count, unlike in isAt, so a name of no length, as behind the dot in "Gull.", still
 * holds the caret.
 */
const isIn = ({ start, end }: Span, caret: number): boolean => start <= caret && caret <= end;

class Completion {
  private readonly found: { rank: number; description: ExpressionCompletionDescription }[] = [];

  constructor(
    private readonly containers: ProjectScopedContainers,
    private readonly place: ValuePlace,
    private readonly caret: number,
  ) {}

  /**
   * Other kinds of syntax, such as a finished number, add nothing, so "5" with the caret at its
   * end gives an empty list.
   */
  describe(syntax: Syntax): ExpressionCompletionDescription[] {
    const family = familyOf(this.place.type);
    const isValue = family === 'number' || family === 'string';
    if (syntax.kind === 'empty') {
      // A name of no length at the caret: it matches everything and replaces nothing.
      const name = { name: '', start: this.caret, end: this.caret };
      if (isValue) this.addValues(name);
      else this.addNames(name);
    } else if (syntax.kind === 'text') this.addTexts({ ...syntax, name: syntax.value });
    else if (syntax.kind === 'path') {
      // Behind the first name the caret belongs to a step, whose candidates depend on what the
      // names before it resolve to.
      if (!isIn(syntax.name, this.caret)) this.addSteps(syntax, isValue);
      else if (isValue) this.addValues(syntax.name);
      else this.addNames(syntax.name);
    } else if (syntax.kind === 'call') this.addCalled(syntax);
    // The sort is stable, so descriptions of equal rank keep the order in which they were added.
    const inOrder = this.found.toSorted((one, other) => one.rank - other.rank);
    return inOrder.map(({ description }) => description);
  }

  // --- Completions at the start of a value

  private addValues(name: Name): void {
    // The order of these calls decides between equal ranks: objects come before variables that
    // match equally well.
    this.addTexts(name);
    this.addObjects(name);
    this.addVariables(name, this.containers.variables.containers);
    this.addExpressions(name, {});
  }

  /** The same for everything that isn't a number or a string. */
  private addNames(name: Name): void {
    const { type, objectName } = this.place;
    // Behaviors depend on the object that the place names, so this case is handled apart from the
    // families below.
    if (type === 'behavior') this.addBehaviors(name, objectName);
    else if (familyOf(type) === 'object') this.addObjects(name);
    else if (familyOf(type) === 'variable')
      this.addVariables(name, variablesContainersOfferedFor(type, objectName, this.containers));
  }

  private addTexts(name: Name): void {
    const { type, extraInfo, objectName, parameter, isLast } = this.place;
    // A plain number or string has no list of texts to choose from; a type such as layer differs
    // from its plain type and passes.
    if (type === plainType(type)) return;
    this.add(Description.TextWithPrefix, name, {
      type,
      prefix: name.name,
      objectName,
      parameter: parameter ?? new ParameterMetadata().setType(type).setExtraInfo(extraInfo),
      isLastParameter: isLast,
    });
  }

  private addObjects(name: Name): void {
    const { type } = this.place;
    // The containers are taken from last to first, as for variables, so that objects of the
    // innermost scope are listed first among equal ranks.
    for (const { objects, groups } of this.containers.objects.containers.toReversed()) {
      for (const { name: completion, configuration } of matching(objects, name))
        this.add(Description.Object, name, { type, completion, configuration });
      // Groups are added without a configuration, which is how a caller can tell them from
      // objects.
      for (const { name: completion } of matching(groups.groups, name))
        this.add(Description.Object, name, { type, completion });
    }
  }

  private addVariables(name: Name, containers: readonly VariablesContainer[]): void {
    const seen = new Set<string>();
    for (const { variables, sourceType } of containers.toReversed())
      for (const variable of matching(variables, name)) {
        // The innermost one shadows others of the same name.
        if (seen.has(variable.name)) continue;
        // Only names that matched get here, and they are compared exactly, so "score" and "Score"
        // are both offered.
        seen.add(variable.name);
        this.addVariable(name, variable, sourceType);
      }
  }

  /**
   * The container's source type decides the kind. The completion may differ from the variable's
   * name when a child has to be written in brackets.
   */
  private addVariable(replaced: Name, variable: Variable, source: number, completion = variable.name): void {
    if (source === VariablesContainer.Properties)
      this.add(Description.Property, replaced, { completion, type: this.typeOfProperty(completion) });
    else if (source === VariablesContainer.Parameters)
      this.add(Description.Parameter, replaced, { completion, type: this.typeOfParameter(completion) });
    else
      this.add(Description.Variable, replaced, {
        completion,
        type: this.place.type,
        variableType: variable.type,
        variableScope: source,
      });
  }
  private typeOfProperty(name: string): string | undefined {
    // The behavior's own properties are searched first, then its shared ones, then the object's.
    // If none has the name, the type stays undefined and is read as an empty string.
    const { behavior, object } = this.containers.place;
    const properties = [behavior?.properties, behavior?.sharedProperties, object?.properties];
    return properties.flatMap((all) => all?.properties ?? []).find((property) => property.name === name)
      ?.type;
  }
  private typeOfParameter(name: string): string | undefined {
    // The parameters can only be asked for with the functions of the owner, so without an owner or
    // a function there is no type.
    const { extension, behavior, object, eventsFunction } = this.containers.place;
    const owner = behavior ?? object ?? extension;
    const parameters = owner && eventsFunction?.getParametersForEvents(owner.eventsFunctions).parameters;
    return parameters?.find((parameter) => parameter.name === name)?.getType();
  }

  // --- Completions after a name

  /** After a dot: a child of a variable, or something of an object. */
  private addSteps(path: PathSyntax, isValue: boolean): void {
    // If the caret is in none of the child steps, for instance in one of another kind, nothing is
    // offered.
    const index = path.steps.findIndex((step) => step.kind === 'child' && isIn(step.name, this.caret));
    const step = path.steps[index];
    if (step?.kind !== 'child') return;
    // The first name and the steps before the caret. In "Settings.Music.V" the last step has index
    // 1, which leaves Settings and Music.
    const before = namesIn(path).slice(0, index + 1);
    // The result is 'object', a variables container, or undefined. Where a variable is expected
    // the root isn't resolved; the containers then follow from the type of the place.
    const root = isValue ? resolveRoot(path, this.containers) : undefined;
    // Directly behind an object its variables, behaviors and functions can all follow; further
    // steps can only lead to children of a variable.
    if (root === 'object' && index === 0) {
      this.addOfObject(step.name, path.name.name);
      return;
    }
    const [name = '', ...children] = before;
    const containers =
      root === 'object'
        ? this.containers.objects.variablesContainersOf(name)
        : root
          ? [root]
          : variablesContainersFor(this.place.type, name, this.place.objectName, this.containers);
    // The containers of an object already stand for its name, so only the names behind it are
    // looked up. In other cases the first name is itself the variable to find.
    const parent = findVariable(containers, root === 'object' ? children : before);
    const source = containers[0]?.sourceType ?? VariablesContainer.Unknown;
    // A path that leads to no variable has no parent and therefore offers no children.
    for (const child of matching(parent?.children ?? [], step.name))
      if (isNameSafe(child.name)) this.addVariable(step.name, child, source);
      else {
        // Brackets also take the place of the dot.
        const replaced = { ...step.name, start: step.start };
        // In "Settings." the dot is at 8 and the empty name at 9, so the range from 8 to 9 is
        // replaced and the result reads Settings["Sound 2"].
        this.addVariable(replaced, child, source, writeChildStep(child.name));
      }
  }

  private addOfObject(name: Name, objectName: string): void {
    // When the name stands for several containers, a variable is offered only if each of them has
    // it. With a single container the check below passes for all.
    const [first, ...others] = this.containers.objects.variablesContainersOf(objectName);
    for (const variable of matching(first?.variables ?? [], name))
      if (others.every((container) => container.has(variable.name)))
        this.addVariable(name, variable, VariablesContainer.Object);
    this.addBehaviors(name, objectName);
    this.addExpressions(name, { objectName });
  }

  private addCalled(call: CallSyntax): void {
    const { object, behavior, name } = call;
    // Resolved only to learn whether the owner and the function are known, which decides isExact.
    // The caret's part of the call then selects what to offer.
    const { metadata, ownerType } = resolveCall(call, 'number', this.containers);
    if (object && isIn(object, this.caret)) this.addObjects(object);
    else if (object && behavior && isIn(behavior, this.caret))
      this.addBehaviors(behavior, object.name, Boolean(ownerType));
    else if (isIn(name, this.caret))
      this.addExpressions(name, {
        objectName: object?.name,
        behaviorName: behavior?.name,
        isExact: metadata !== undefined && call.arguments !== undefined,
      });
  }

  /**
   * Gives one description for the whole list, not one for each behavior; the caller fills it from
   * the object and the prefix.
   */
  private addBehaviors(name: Name, objectName: string, isExact = false): void {
    this.add(Description.BehaviorWithPrefix, name, { prefix: name.name, objectName, isExact });
  }
  private addExpressions(
    name: Name,
    owner: { objectName?: string; behaviorName?: string; isExact?: boolean },
  ): void {
    // Functions are asked for by the plain type, because a place for a layer accepts any function
    // that returns that plain type.
    const type = plainType(this.place.type);
    this.add(Description.ExpressionWithPrefix, name, { type, prefix: name.name, ...owner });
  }

  private add(kind: number, replaced: Name, details: ConstructorParameters<typeof Description>[2]): void {
    // The rank compares with the typed name, not with the replaced text. For "So" the completion
    // ["Sound 2"] starts with a bracket, so it ranks as one that only contains the name.
    const rank = kind === Description.TextWithPrefix ? 0 : rankOf(details.completion, replaced.name);
    this.found.push({ rank, description: new Description(kind, replaced, details) });
  }
}

/** Names that start with what is typed come first, then those that only contain it, then lists that callers fill. */
function rankOf(completion: string | undefined, typed: string): number {
  // Behaviors and functions have no completion of their own and so come last.
  if (completion === undefined) return 3;
  const [name, start] = [completion.toLowerCase(), typed.toLowerCase()];
  if (name === start) return 0;
  // When nothing is typed, every name starts with it and gets 1, so the order of adding stands.
  return name.startsWith(start) ? 1 : 2;
}

/** The items whose name contains what is typed, whatever the case. */
function matching<Item extends { readonly name: string }>(
  items: readonly Item[],
  { name }: Name,
): readonly Item[] {
  // With nothing typed the given list itself is returned, not a copy.
  const typed = name.toLowerCase();
  return typed === '' ? items : items.filter((item) => item.name.toLowerCase().includes(typed));
}

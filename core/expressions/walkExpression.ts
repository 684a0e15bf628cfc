/*
 * Goes through a parsed expression once and tells a listener about its nodes, the meaning of its
 * names, and its errors. The type of the context decides the route: numbers and texts are walked
 * recursively with the kind of value that is expected, while variables, objects and other words
 * are taken as names. Paths and calls are resolved first, and the arguments of a call start again
 * as parameters with contexts of their own. An error seldom ends the walk, so names in a faulty
 * expression are still reported. Candidates for wrong names are passed on as functions, to be
 * searched later.
 */
import type { ParameterMetadata } from '../metadata/ParameterMetadata';
import { Variable } from '../model/variables/Variable';
import type { VariablesContainer } from '../model/variables/VariablesContainer';
import { parseExpression } from '../parser/parse';
import type {
  CallSyntax,
  Name,
  ParsedExpression,
  PathSyntax,
  Span,
  Syntax,
  TextSyntax,
} from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { familyOf } from '../tables/valueTypes';
import { choicesFor } from './choices';
import { functionsKnownIn, objectsAndGroups, valuesKnownIn, variablesIn } from './knownNames';
import { type ExpressionProblem, messages } from './messages';
import { lonePlace, type NameUse, type ValuePlace } from './names';
import {
  findVariable,
  kindGivenBy,
  namesIn,
  resolveCall,
  resolveRoot,
  type ValueKind,
  variablesContainersFor,
  variablesContainersOfferedFor,
} from './resolve';

/** The callbacks of a walk over an expression. All are optional. */
export interface ExpressionListener {
  /** For each node, before its children. */
  value?(syntax: Syntax, place: ValuePlace): void;
  /**
   * Also called for names that don't exist, so a listener can't take a reported name as declared.
   */
  name?(use: NameUse): void;
  problem?(problem: ExpressionProblem): void;
}

/** Walks an expression, and reports its names and errors in its context. */
export function walkExpression(
  expression: ParsedExpression,
  place: ValuePlace,
  containers: ProjectScopedContainers,
  listener: ExpressionListener,
): void {
  new Walk(expression.text, containers, listener).walkParameter(expression.root, place);
}

/**
 * One walk over one text. The fields stay the same throughout; what changes on the way, such as
 * the current object, is passed along in a `ValuePlace`.
 */
class Walk {
  constructor(
    private readonly text: string,
    private readonly containers: ProjectScopedContainers,
    private readonly listener: ExpressionListener,
  ) {}

  /**
   * The entry for a whole expression and, through `walkArguments`, for each argument of a call.
   */
  walkParameter(syntax: Syntax, place: ValuePlace): void {
    const family = familyOf(place.type);
    // An omitted optional value is no error, but listeners still learn of the empty place.
    if (syntax.kind === 'empty' && place.parameter?.valueType.optional) this.listener.value?.(syntax, place);
    else if (family === 'number' || family === 'string') {
      // Only a text that is the whole parameter is a choice. In `"a" + "b"` neither part is looked
      // up, since the name is known only when the game runs.
      if (syntax.kind === 'text') this.walkChoice(syntax, place);
      this.walkValue(syntax, family, place);
    } else {
      // `walkValue` reports its node itself; the other routes don't, so it is done here.
      this.listener.value?.(syntax, place);
      if (family === 'variable') this.walkVariable(syntax, place);
      else if (family === 'object') this.walkObject(syntax);
      else this.walkWord(syntax, place);
    }
  }

  // --- Numbers and texts

  private walkValue(syntax: Syntax, kind: ValueKind, place: ValuePlace): void {
    this.listener.value?.(syntax, place);
    // What is only a part of the value has no meaning of its own.
    const part = place.type === kind ? place : { ...place, type: kind };
    // `kind` is what the context expects, not what the node is. It goes down unchanged, so in `1 +
    // ("a")` the complaint lands on the text inside the parentheses.
    switch (syntax.kind) {
      case 'number':
        if (kind === 'string') this.complain(syntax, messages.numberAsText);
        break;
      case 'text':
        if (kind === 'number') this.complain(syntax, messages.textAsNumber);
        break;
      case 'signed':
        if (kind === 'string') this.complain(syntax, messages.wrongJoin);
        this.walkValue(syntax.value, kind, part);
        break;
      case 'group':
        this.walkValue(syntax.value, kind, part);
        break;
      case 'calculation':
        // Each wrong operator gets its own problem: `"a" - "b" * "c"` gives two. An empty sign is
        // let through here.
        for (const operator of syntax.operators)
          if (kind === 'string' && operator.sign !== '+' && operator.sign !== '')
            this.complain(operator, messages.wrongJoin);
        for (const value of syntax.values) this.walkValue(value, kind, part);
        break;
      case 'path':
        this.walkPath(syntax, kind);
        break;
      case 'call':
        this.walkCall(syntax, kind);
        break;
      case 'empty':
        this.complain(syntax, kind === 'number' ? messages.noNumber : messages.noText);
    }
  }

  /**
   * Handles a path whose value is read: a variable, property or parameter, or an object followed
   * by its variable.
   */
  private walkPath(path: PathSyntax, kind: ValueKind): void {
    const root = resolveRoot(path, this.containers);
    if (root === 'object') {
      this.walkObjectVariable(path, kind);
      return;
    }
    const { name } = path.name;
    // For an unknown name these are the containers where the game would create the variable, so
    // its use can be reported like any other.
    const containers = root ? [root] : variablesContainersFor('variable', name, '', this.containers);
    this.walkVariablePath(path, containers, '');
    // The checks come after the names are told. An unknown name that matches a free function gets
    // the hint about parentheses instead of the general message.
    if (root) this.checkHoldsValue(path, findVariable(containers, namesIn(path)));
    else if (this.isFunction(path)) this.complain(path.name, messages.noParentheses);
    else {
      const message = kind === 'string' ? messages.unknownNameAsText : messages.unknownName;
      this.complain(path.name, message, name, 'error', () => valuesKnownIn(this.containers));
    }
  }
  private isFunction(called: Parameters<typeof resolveCall>[0]): boolean {
    // The kind doesn't matter: `resolveCall` also tries the other one, so number and string
    // functions are both found.
    return resolveCall(called, 'number', this.containers).metadata !== undefined;
  }

  private walkObjectVariable(path: PathSyntax, kind: ValueKind): void {
    const { name: object, steps } = path;
    this.tell({ kind: 'object', name: object.name }, object);
    const [first, ...others] = steps;
    // An object needs a dot and a name next. Brackets, or a dot with nothing after it, end the
    // walk of this path here.
    if (first?.kind !== 'child' || !first.name.name) {
      this.complain(path, kind === 'string' ? messages.objectAsText : messages.objectAsValue);
      return;
    }
    const { name } = first;
    const containers = this.containers.objects.variablesContainersOf(object.name);
    // The same path with the variable as its root: `Player.Stats.Health` becomes `Stats.Health`,
    // to be looked up in the object's containers.
    const variable = { ...path, name, steps: others };
    this.walkVariablePath(variable, containers, object.name);
    // For a group, the variable must be in the containers of all its objects; one object without
    // it is enough for the warning. Objects that are parameters of a function are exempt from the
    // warning, but not from the hint about parentheses.
    if (!containers.every((container) => container.has(name.name)))
      if (this.isFunction({ object, name })) this.complain(name, messages.noParentheses);
      else if (!this.containers.objects.isFunctionParameter(object.name))
        this.complain(name, messages.unknownObjectVariable, name.name, 'warning', () =>
          variablesIn(containers),
        );
    this.checkHoldsValue(path, findVariable(containers, namesIn(variable)));
  }

  /**
   * A structure or array can't be read as a value. An undeclared variable passes, as nothing is
   * known of its type.
   */
  private checkHoldsValue(path: PathSyntax, variable: Variable | undefined): void {
    if (variable && isCollection(variable))
      this.complain(path, messages.collectionAsValue, this.textOf(path));
  }

  // --- Functions

  private walkCall(call: CallSyntax, kind: ValueKind): void {
    const { object, behavior, name } = call;
    // The expected kind is tried first, then the other one. That is why the return type can still
    // differ from `kind` below.
    const { metadata, ownerType, parameters } = resolveCall(call, kind, this.containers);
    if (object) this.tell({ kind: 'object', name: object.name }, object);
    if (object && behavior)
      this.tell({ kind: 'behavior', name: behavior.name, objectName: object.name, call }, behavior);
    this.tell({ kind: 'expression', name: name.name, metadata, ownerType, call }, name);

    // Only the first cause is reported. An unknown object also leaves its behavior and function
    // unknown, and complaints about those would only repeat it.
    const { containers } = this;
    if (object && !containers.objects.hasObjectOrGroupNamed(object.name)) this.complainOfObject(object);
    else if (object && behavior && !ownerType)
      this.complain(
        behavior,
        messages.unknownBehavior,
        behavior.name,
        'error',
        () => containers.objects.getBehaviorsOfObject(object.name, true).items,
      );
    else if (!metadata) {
      // Without parentheses, that alone is the problem.
      if (call.arguments)
        this.complain(name, messages.unknownFunction, name.name, 'error', () =>
          functionsKnownIn(call, ownerType, containers),
        );
    } else {
      if (metadata.returnType !== kind)
        this.complain(
          call,
          kind === 'number' ? messages.textFunctionAsNumber : messages.numberFunctionAsText,
        );
      if (metadata.hidden)
        this.complain(call, messages.deprecated, metadata.getDeprecationMessage(), 'deprecation');
      this.checkArgumentsCount(call, parameters);
    }
    // Arguments are walked even if the function is unknown, so that renaming and validation reach
    // the names in them. There are no parameters then, and types are inferred.
    this.walkArguments(call, parameters);
  }

  private checkArgumentsCount(call: CallSyntax, parameters: readonly ParameterMetadata[]): void {
    if (!call.arguments) return;
    // All surplus arguments share one problem. With two parameters and four arguments, it spans
    // from the start of the third to the end of the fourth.
    const surplus = call.arguments.slice(parameters.length);
    const [first, last] = [surplus[0], surplus.at(-1)];
    if (first && last) this.complain({ start: first.start, end: last.end }, messages.surplus);
    // Names just the first required parameter without an argument; optional ones are passed over.
    const missing = parameters.slice(call.arguments.length).find(({ valueType }) => !valueType.optional);
    if (missing) this.complain(call, messages.missing, missing.getDescription() || missing.name);
  }

  private walkArguments(call: CallSyntax, parameters: readonly ParameterMetadata[]): void {
    if (!call.arguments) return;
    const siblings = call.arguments.map((value) => this.textOf(value));
    // Starts with the object of the call and changes with each object argument. In a call with
    // `Player, Score`, where an object and its variable are expected, `Score` gets the object name
    // `Player`.
    let objectName = call.object?.name ?? '';
    const placeOf = (syntax: Syntax, index: number): ValuePlace => {
      const parameter = parameters[index];
      // Unexpected arguments may still contain names.
      const type = parameter?.getType() ?? kindGivenBy(syntax, this.containers) ?? 'number';
      const extraInfo = parameter?.getExtraInfo() ?? '';
      return {
        type,
        extraInfo,
        objectName,
        siblings,
        index,
        parameter,
        isLast: index >= parameters.length - 1,
      };
    };
    call.arguments.forEach((syntax, index) => {
      const place = placeOf(syntax, index);
      // The object name must change after this: an object argument still sees the previous one,
      // and those after it see the new one.
      this.walkParameter(syntax, place);
      if (familyOf(place.type) === 'object') objectName = siblings[index] ?? '';
    });
    if (call.arguments.length > 0 || parameters.length === 0) return;
    // Between empty parentheses there is still room for a value.
    const start = this.text[call.end - 1] === ')' ? call.end - 1 : call.end;
    // An empty node at the place of the missing value. For `Dist()` it is at 5, before the closing
    // parenthesis; for an unclosed `Dist(` it is at 5 too, the end of the text.
    const nothing: Syntax = { kind: 'empty', start, end: start };
    // Goes straight to the listener, because `walkParameter` would complain about the empty value,
    // and `checkArgumentsCount` already reports a missing one.
    this.listener.value?.(nothing, placeOf(nothing, 0));
  }

  // --- Variables themselves, not their values

  private walkVariable(syntax: Syntax, { type, extraInfo, objectName }: ValuePlace): void {
    // The parameter takes the variable itself, so a calculation, a call or a literal can't stand
    // here.
    if (syntax.kind !== 'path') {
      this.complain(syntax, syntax.kind === 'empty' ? messages.noVariable : messages.notAVariable);
      return;
    }
    const { name } = syntax.name;
    const containers = variablesContainersFor(type, name, objectName, this.containers);
    this.walkVariablePath(syntax, containers, type === 'objectvar' ? objectName : '', type);
    // With a group of three objects, two declaring containers aren't enough; for the other types
    // one is. An object without containers counts as not declaring the variable.
    const declaring = containers.filter((container) => container.has(name));
    // Each object of a group must have it.
    const isDeclared =
      declaring.length > 0 && (type !== 'objectvar' || declaring.length === containers.length);
    if (!isDeclared && !(type === 'objectvar' && this.containers.objects.isFunctionParameter(objectName)))
      this.complain(syntax.name, messages.unknownVariable, name, 'warning', () =>
        variablesIn(variablesContainersOfferedFor(type, objectName, this.containers)),
      );
    const variable = findVariable(containers, namesIn(syntax));
    // Complains only if the variable is declared with another type. An undeclared one has its
    // warning already.
    if (extraInfo === 'collection' && variable && !isCollection(variable))
      this.complain(syntax, messages.noCollection, this.textOf(syntax));
  }

  /**
   * Tells each name along a path with the names before it. `a.b["c"]` gives `a` without parents,
   * `b` in `a`, and `c` in `a` and `b`.
   */
  private walkVariablePath(
    path: PathSyntax,
    containers: readonly VariablesContainer[],
    objectName: string,
    parameterType?: string,
  ): void {
    const parents: string[] = [];
    const tell = (name: string, span: Span, isQuoted = false) => {
      // The parents are copied because the array grows with the next step, which would change the
      // uses already told.
      const use = { name, containers, parents: [...parents], objectName, parameterType, isQuoted };
      this.tell({ kind: 'variable', ...use }, span);
      parents.push(name);
    };
    tell(path.name.name, path.name);
    for (const step of path.steps) {
      if (step.kind === 'child') {
        tell(step.name.name, step.name);
        if (!step.name.name) this.complain(step, messages.noVariable);
        continue;
      }
      const { value } = step;
      const type = kindGivenBy(value, this.containers) ?? 'number';
      // A key in brackets is an expression of its own, unrelated to the parameter around it, so it
      // gets a fresh context. Its names are told before the key itself.
      this.walkValue(value, type, lonePlace(type));
      // A literal key names a child. For any other key, as in `a[i].b`, an empty name holds its
      // place, so that `b` has the parents `a` and ''.
      if (value.kind === 'text') tell(value.value, value, true);
      else parents.push('');
    }
  }

  // --- Names of other things

  private walkChoice(text: TextSyntax, place: ValuePlace): void {
    const name = text.value;
    if (place.extraInfo === 'childName') {
      this.walkChildName(text, place);
      return;
    }
    this.tell({ kind: 'value', name, place, isQuoted: true }, text);
    const choices = choicesFor(place.type, this.containers);
    // Without a list of choices nothing is checked. An empty list does count: then every name is
    // unknown.
    if (choices?.every((choice) => choice.name !== name))
      this.complain(text, messages.unknownChoice, name, 'warning');
  }

  /**
   * The text names a child of the variable in the parameter before it. After `Stats.Jump`, the
   * text `"Speed"` is told with the parents `Stats` and `Jump`.
   */
  private walkChildName(text: TextSyntax, { siblings, index, objectName }: ValuePlace): void {
    // This tree comes from another text, so its spans don't fit `this.text`. Only its names are
    // used, and the use gets the span of the quoted text.
    const { root } = parseExpression(siblings[index - 1] ?? '');
    if (root.kind !== 'path') return;
    const type = objectName ? 'objectvar' : 'variable';
    const containers = variablesContainersFor(type, root.name.name, objectName, this.containers);
    const use = { name: text.value, containers, parents: namesIn(root), objectName, isQuoted: true };
    this.tell({ kind: 'variable', ...use }, text);
  }

  private walkObject(syntax: Syntax): void {
    // An object must be a single name; `Player.X` is rejected as a whole, and so is an empty
    // value.
    if (syntax.kind !== 'path' || syntax.steps.length > 0) {
      this.complain(syntax, messages.noObject);
      return;
    }
    const { name } = syntax;
    this.tell({ kind: 'object', name: name.name }, syntax);
    if (!this.containers.objects.hasObjectOrGroupNamed(name.name)) this.complainOfObject(name);
  }

  /** Literal values that aren't expressions: a behavior, a resource, `yes`... */
  private walkWord(syntax: Syntax, place: ValuePlace): void {
    // The source text is taken as it stands, whatever the parser made of it, and whether such a
    // thing exists isn't checked here.
    const name = this.textOf(syntax);
    this.tell(
      place.type === 'behavior'
        ? { kind: 'behavior', name, objectName: place.objectName }
        : { kind: 'value', name, place },
      syntax,
    );
  }

  /**
   * Spans count from the start of the whole expression, so this works for nodes at any depth.
   */
  private textOf({ start, end }: Span): string {
    return this.text.slice(start, end);
  }
  private tell(use: UseWithoutSpan, { start, end }: Span): void {
    this.listener.name?.({ ...use, start, end });
  }
  private complainOfObject(object: Name): void {
    this.complain(object, messages.unknownObject, object.name, 'error', () =>
      objectsAndGroups(this.containers),
    );
  }
  private complain(
    { start, end }: Span,
    message: string,
    name?: string,
    severity: ExpressionProblem['severity'] = 'error',
    knownNames?: ExpressionProblem['knownNames'],
  ): void {
    // `knownNames` is handed on without being called, which keeps the walk fast when nobody reads
    // the message.
    this.listener.problem?.({ start, end, message, name, severity, knownNames });
  }
}

/**
 * The condition always holds; it is there to apply `Omit` to each member of the union separately.
 * Applied to the union itself, `Omit` would keep only the properties that all members share and
 * lose the likes of `containers`.
 */
type WithoutSpan<Use> = Use extends unknown ? Omit<Use, keyof Span> : never;
type UseWithoutSpan = WithoutSpan<NameUse>;

const isCollection = ({ type }: Variable): boolean => type === Variable.Structure || type === Variable.Array;

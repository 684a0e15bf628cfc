/*
 * Splits an expression into coloured pieces for an editor. One walk reports values, which yield
 * numbers, texts and operators, and the uses of names, which yield objects, behaviors, variables
 * and functions. Both go into one list, which is sorted by position at the end and wrapped in
 * descriptions. Characters that belong to no piece, such as spaces, dots and parentheses, are left
 * out.
 */
import { BoundObject } from '../binding/BoundObject';
import { Vector } from '../binding/collections';
import type { Platform } from '../metadata/Platform';
import type { ExpressionNode } from '../parser/ExpressionNode';
import type { Span, Syntax } from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { lonePlace, type NameUse } from './names';
import { walkExpression } from './walkExpression';

/** A token of an expression, and its kind. */
export class ExpressionColorationDescription extends BoundObject {
  /**
   * These numbers are what getColorationKind() returns, so callers that map them to colours depend
   * on their values.
   */
  static readonly Number = 0;
  static readonly String = 1;
  static readonly Object = 2;
  static readonly Variable = 3;
  static readonly Operator = 4;

  constructor(
    private readonly span: Span,
    private readonly kind: number,
  ) {
    super();
  }

  getStartPosition(): number {
    return this.span.start;
  }
  /** Exclusive. */
  getEndPosition(): number {
    return this.span.end;
  }
  getColorationKind(): number {
    return this.kind;
  }
}

export class ExpressionSyntaxColoringHelper {
  /** The pieces that have a colour, in text order. */
  static getColorationDescriptionsFor(
    _platform: Platform,
    containers: ProjectScopedContainers,
    rootType: string,
    rootNode: ExpressionNode,
  ): Vector<ExpressionColorationDescription> {
    const pieces: [Span, number][] = [];
    // The root type matters for the names: the walk needs it to tell what a name stands for.
    walkExpression(rootNode.expression, lonePlace(rootType), containers, {
      value: (syntax) => pieces.push(...piecesOf(syntax)),
      name: (use) => {
        // Quoted text is coloured as a string.
        if (!use.isQuoted && use.end > use.start) pieces.push([use, kindOf(use)]);
      },
    });
    // A calculation adds its operators together, though its operands lie between them, so the
    // order of the walk isn't that of the text.
    pieces.sort(([one], [other]) => one.start - other.start);
    return new Vector(pieces.map(([span, kind]) => new ExpressionColorationDescription(span, kind)));
  }
}

const Color = ExpressionColorationDescription;

function piecesOf(syntax: Syntax): [Span, number][] {
  switch (syntax.kind) {
    case 'number':
      return [[syntax, Color.Number]];
    case 'text':
      return [[syntax, Color.String]];
    case 'signed':
      // Only the sign itself, one character long; in "-Wind" the name is reported on its own.
      return [[{ start: syntax.start, end: syntax.start + 1 }, Color.Operator]];
    case 'calculation':
      // An operator with an empty sign has no character to colour.
      return syntax.operators.filter(({ sign }) => sign !== '').map((operator) => [operator, Color.Operator]);
    default:
      return [];
  }
}

/** Functions have the colour of their return type. */
function kindOf(use: NameUse): number {
  // Behaviors share the colour of objects, as there is no kind of their own.
  if (use.kind === 'object' || use.kind === 'behavior') return Color.Object;
  if (use.kind === 'variable') return Color.Variable;
  // A function without metadata, which has no known return type, falls to String like the names
  // that are left.
  return use.kind === 'expression' && use.metadata?.returnType === 'number' ? Color.Number : Color.String;
}

/*
 * Collects the problems of a parsed expression and offers them by severity. A visit takes the
 * parser's problems, adds those that a walk through the expression in its scope reports, and sorts
 * them by position. The getters then filter this list and wrap what is left in errors that know
 * their range and message. Before the first visit they give empty lists.
 */
import { BoundObject } from '../binding/BoundObject';
import { Vector } from '../binding/collections';
import type { Platform } from '../metadata/Platform';
import type { ExpressionNode, ExpressionVisitor } from '../parser/ExpressionNode';
import type { Span } from '../parser/syntax';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { type ExpressionProblem, textOf } from './messages';
import { lonePlace, type ValuePlace } from './names';
import { walkExpression } from './walkExpression';

/** Validates an expression in its scope. */
export class ExpressionValidator extends BoundObject implements ExpressionVisitor {
  private readonly place: ValuePlace;
  private problems: ExpressionProblem[] = [];

  constructor(
    _platform: Platform,
    private readonly containers: ProjectScopedContainers,
    type: string,
    objectName = '',
    extraInfo = '',
  ) {
    super();
    this.place = lonePlace(type, extraInfo, objectName);
  }

  visitNode({ expression }: ExpressionNode): void {
    const problems = expression.problems.map((problem) => ({ ...problem, severity: 'error' as const }));
    // Replaces the list, so a validator that visits another node doesn't keep the problems of the
    // former one.
    this.problems = problems;
    walkExpression(expression, this.place, this.containers, {
      problem: (problem) => this.problems.push(problem),
    });
    // The getters compare neighbors to find repeated ranges, so they rely on this order. The sort
    // is stable: at the same start, a problem of the parser stays ahead of one from the walk.
    this.problems.sort((one, other) => one.start - other.start);
  }

  getAllErrors(): Vector<ExpressionError> {
    return this.select(({ severity }) => severity !== 'deprecation');
  }
  /** The fatal errors. */
  getFatalErrors(): Vector<ExpressionError> {
    return this.select(({ severity }) => severity === 'error');
  }
  getDeprecationWarnings(): Vector<ExpressionError> {
    return this.select(({ severity }) => severity === 'deprecation');
  }
  /** Only the first error of a range is reported. */
  private select(isWanted: (problem: ExpressionProblem) => boolean): Vector<ExpressionError> {
    // The filter by severity comes first, so a deprecation can't hide an error of the same range.
    const errors = this.problems.filter(isWanted).map((problem) => new ExpressionError(problem));
    return new Vector(errors.filter((error, index) => !errors[index - 1]?.isAt(error)));
  }
}

export class ExpressionError extends BoundObject {
  private readonly span: Span;

  constructor(private readonly problem: ExpressionProblem) {
    super();
    // A missing token is marked at the preceding character, since an empty range can't be shown.
    const { start, end } = problem;
    // A problem from 5 to 5 is shown from 4 to 5, and one from 0 to 0 becomes 0 to 1, so that no
    // position gets negative.
    this.span = start === end ? { start: Math.max(0, start - 1), end: Math.max(1, end) } : problem;
  }

  isAt({ span }: ExpressionError): boolean {
    return this.span.start === span.start && this.span.end === span.end;
  }
  getMessage(): string {
    return textOf(this.problem);
  }
  getStartPosition(): number {
    return this.span.start;
  }
  /** Inclusive. */
  getEndPosition(): number {
    return this.span.end - 1;
  }
}

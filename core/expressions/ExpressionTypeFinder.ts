/*
 * Walks a whole expression to find which type is expected at one of its nodes, then reduces that
 * type to its family with plainType, which leaves types outside the number and string families as
 * they are.
 */
import type { Platform } from '../metadata/Platform';
import type { ExpressionNode } from '../parser/ExpressionNode';
import type { ProjectScopedContainers } from '../scopes/ProjectScopedContainers';
import { familyOf } from '../tables/valueTypes';
import { lonePlace } from './names';
import { walkExpression } from './walkExpression';

export class ExpressionTypeFinder {
  /** The type that is expected at a node: just `number` or `string` for all types of that family. */
  static getType(
    _platform: Platform,
    containers: ProjectScopedContainers,
    rootType: string,
    node: ExpressionNode,
  ): string {
    let type = rootType;
    walkExpression(node.expression, lonePlace(rootType), containers, {
      value: (syntax, at) => {
        // The match is by identity, not by position. If the walk never reports this syntax,
        // rootType stays the answer.
        if (syntax === node.syntax) type = at.type;
      },
    });
    return plainType(type);
  }
}

export function plainType(type: string): string {
  const family = familyOf(type);
  return family === 'number' || family === 'string' ? family : type;
}

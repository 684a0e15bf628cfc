import { assignmentOperatorsOf, relationalOperatorsOf } from '../../tables/operators';

/** What parameters take that are no expressions, but one of a few words. None for all others. */
export function wordsOf(type: string, extraInfo: string): readonly string[] | undefined {
  switch (type) {
    case 'operator':
      return assignmentOperatorsOf(extraInfo);
    case 'relationalOperator':
      return relationalOperatorsOf(extraInfo);
    case 'trueorfalse':
      return ['True', 'False'];
    case 'yesorno':
      // Modules write their defaults in both ways.
      return ['yes', 'no', 'true', 'false'];
    default:
      return undefined;
  }
}

import { assignmentOperatorsOf, relationalOperatorsOf } from '../../tables/operators';

/** The allowed values of keyword parameters; undefined for all other types. */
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

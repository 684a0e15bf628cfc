export { ExpressionCompletionDescription } from './ExpressionCompletionDescription';
export { ExpressionCompletionFinder } from './ExpressionCompletionFinder';
export { ExpressionNodeLocationFinder } from './ExpressionNodeLocationFinder';
export { ExpressionParser2 } from './ExpressionParser2';
export {
  ExpressionColorationDescription,
  ExpressionSyntaxColoringHelper,
} from './ExpressionSyntaxColoringHelper';
export { ExpressionTypeFinder } from './ExpressionTypeFinder';
export { ExpressionError, ExpressionValidator } from './ExpressionValidator';
export { BehaviorParameterFiller } from './instructions/BehaviorParameterFiller';
export {
  type GetShownText,
  InstructionSentenceFormatter,
} from './instructions/InstructionSentenceFormatter';
export { InstructionValidator } from './instructions/InstructionValidator';
export { VariableInstructionSwitcher } from './instructions/VariableInstructionSwitcher';

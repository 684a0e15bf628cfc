export { ExpressionNode } from './ExpressionNode';
export { ExpressionParser2 } from './ExpressionParser2';

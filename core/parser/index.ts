export { ExpressionNode } from './ExpressionNode';

export { BehaviorCodeGenerator } from './BehaviorCodeGenerator';
export { EventsFunctionsExtensionCodeGenerator } from './EventsFunctionsExtensionCodeGenerator';
export { ObjectCodeGenerator } from './ObjectCodeGenerator';

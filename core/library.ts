/** Every class and function exposed on `vn`, by its public name. */
export * from './analysis';
export * from './binding';
export * from './events';
export * from './eventsBased';
export * from './export';
export * from './expressions';
export * from './generation';
export * from './metadata';
export * from './model';
export * from './parser';
export * from './project';
export * from './properties';
export * from './refactoring';
export * from './scopes';
export * from './serialization';
export { JsPlatform } from './vocabulary/JsPlatform';

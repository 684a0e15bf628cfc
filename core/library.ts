/** Every class and function that callers reach on `vn`, by the name under which they reach it. */
export * from './analysis';
export * from './binding';
export * from './events';
export * from './export';
export * from './expressions';
export * from './generation';
export * from './metadata';
export * from './model';
export * from './refactoring';
export * from './scopes';
export * from './serialization';

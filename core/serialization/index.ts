export { DamagedDataError } from './json';
export { SerializableObject } from './SerializableObject';
export { Serializer } from './Serializer';
export { SerializerElement } from './SerializerElement';

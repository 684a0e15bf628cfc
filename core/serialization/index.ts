export { BinarySerializer } from './BinarySerializer';
export { DamagedDataError } from './json';
export { SerializableList, SerializableObject } from './SerializableObject';
export { Serializer } from './Serializer';
export { SerializerElement } from './SerializerElement';

export { ParameterMetadata } from './ParameterMetadata';
export { ParameterMetadataContainer } from './ParameterMetadataContainer';
export { ValueTypeMetadata } from './ValueTypeMetadata';

export { MetadataDeclarationHelper } from './MetadataDeclarationHelper';

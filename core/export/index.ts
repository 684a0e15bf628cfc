export { AbstractFileSystemJS } from './AbstractFileSystemJS';

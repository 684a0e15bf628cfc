export { AbstractFileSystemJS } from './AbstractFileSystemJS';
export { Exporter } from './Exporter';
export { ExportOptions } from './ExportOptions';
export { PreviewExportOptions } from './PreviewExportOptions';
export { type PreparedGame, prepareGame } from './prepareGame';
export { saveInPieces } from './saveInPieces';

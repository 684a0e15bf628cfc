export { create } from '@editor/app-desktop/appRoot';

/** What the shell runs inside pages. The build makes one script of it. */
export { installBridge, installViewBridge } from './bridge';
export { refuseWindows } from './refuseWindows';
export { installWatcher } from './watcher';

import * as wholeProject from './wholeProject';

export { ObjectRefactorer } from './ObjectRefactorer';

/** Refactorings, which keep a whole project in sync with a change in one place. */
export const WholeProjectRefactorer = { ...wholeProject };

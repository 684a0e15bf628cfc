import * as wholeProject from './wholeProject';

export { ObjectRefactorer } from './ObjectRefactorer';

/** Keeps all of a project in step with what somebody changes in one place. */
export const WholeProjectRefactorer = { ...wholeProject };

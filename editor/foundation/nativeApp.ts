/** Where a native mobile application would be told of long work. There is none, so these do nothing. */
const stop = () => {};

export const startNativeAppActivity = (_name: string): (() => void) => stop;
export const startNativeAppBackgroundTask = (): (() => void) => stop;

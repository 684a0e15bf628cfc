/*
 * Loads Firebase Analytics and makes its calls do nothing without a configuration.
 */
import '@firebase/analytics-compat';
import { guardFirebaseService } from './A_firebase-base';

const ignore = (): void => {};
guardFirebaseService('analytics', { logEvent: ignore, setUserId: ignore, setUserProperties: ignore });

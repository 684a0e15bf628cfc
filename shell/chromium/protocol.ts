/** The subset of the Chrome DevTools Protocol that the shell uses. */

export interface TargetInfo {
  targetId: string;
  type: string;
  title: string;
  url: string;
  openerId?: string;
}

export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

export interface Bounds {
  left?: number;
  top?: number;
  width?: number;
  height?: number;
  windowState?: WindowState;
}

interface ScreenInfo {
  isPrimary: boolean;
  availLeft: number;
  availTop: number;
  availWidth: number;
  availHeight: number;
}

export interface RemoteObject {
  type: string;
  value?: unknown;
  description?: string;
}

/** Each command with its parameters and its result. */
export interface Commands {
  'Browser.close': [object, object];
  'Browser.getWindowForTarget': [{ targetId: string }, { windowId: number; bounds: Required<Bounds> }];
  'Browser.setWindowBounds': [{ windowId: number; bounds: Bounds }, object];
  'Browser.setContentsSize': [{ windowId: number; width: number; height: number }, object];
  'Browser.setPermission': [{ permission: { name: string }; setting: string; origin: string }, object];
  'Emulation.getScreenInfos': [object, { screenInfos: ScreenInfo[] }];
  'Emulation.setFocusEmulationEnabled': [{ enabled: boolean }, object];
  'Emulation.setDefaultBackgroundColorOverride': [{ color: { r: number; g: number; b: number } }, object];
  'Fetch.continueRequest': [{ requestId: string }, object];
  'Fetch.enable': [{ patterns: { resourceType: 'Document' }[] }, object];
  'Fetch.failRequest': [{ requestId: string; errorReason: 'Aborted' }, object];
  'Input.setIgnoreInputEvents': [{ ignore: boolean }, object];
  'Inspector.enable': [object, object];
  'Page.addScriptToEvaluateOnNewDocument': [
    { source: string; worldName?: string; runImmediately?: boolean },
    { identifier: string },
  ];
  'Page.bringToFront': [object, object];
  'Page.close': [object, object];
  'Page.enable': [object, object];
  'Page.handleJavaScriptDialog': [{ accept: boolean }, object];
  'Page.navigate': [{ url: string }, { errorText?: string }];
  'Page.reload': [object, object];
  'Runtime.addBinding': [{ name: string; executionContextName?: string }, object];
  'Runtime.enable': [object, object];
  'Runtime.evaluate': [
    {
      expression: string;
      contextId?: number;
      awaitPromise?: boolean;
      returnByValue?: boolean;
      userGesture?: boolean;
    },
    { result: RemoteObject; exceptionDetails?: { text: string; exception?: RemoteObject } },
  ];
  'Runtime.releaseObjectGroup': [{ objectGroup: string }, object];
  'Runtime.runIfWaitingForDebugger': [object, object];
  'Storage.clearDataForOrigin': [{ origin: string; storageTypes: string }, object];
  'Storage.getCookies': [
    object,
    { cookies: { name: string; value: string; domain: string; path: string; secure: boolean }[] },
  ];
  'Storage.setCookies': [
    { cookies: { name: string; value: string; url: string; httpOnly: boolean }[] },
    object,
  ];
  'SystemInfo.getInfo': [object, { gpu: { devices: { vendorId: number }[] } }];
  'Target.attachToTarget': [{ targetId: string; flatten: true }, { sessionId: string }];
  'Target.closeTarget': [{ targetId: string }, object];
  'Target.createTarget': [
    { url: string; newWindow?: boolean; hidden?: boolean; width?: number; height?: number },
    { targetId: string },
  ];
  'Target.getDevToolsTarget': [{ targetId: string }, { targetId?: string }];
  'Target.openDevTools': [{ targetId: string }, { targetId: string }];
  'Target.setAutoAttach': [
    { autoAttach: boolean; waitForDebuggerOnStart: boolean; flatten: true; filter?: { type: string }[] },
    object,
  ];
  'Target.setDiscoverTargets': [{ discover: boolean }, object];
}

/** Each event with its parameters. */
export interface Events {
  'Fetch.requestPaused': { requestId: string; frameId: string };
  'Inspector.targetCrashed': object;
  'Page.documentOpened': object;
  'Page.frameStartedNavigating': { frameId: string; url: string; navigationType: string };
  'Page.javascriptDialogOpening': { type: string; message: string; hasBrowserHandler: boolean };
  'Page.loadEventFired': object;
  'Runtime.bindingCalled': { name: string; payload: string; executionContextId: number };
  'Runtime.consoleAPICalled': { type: string; args: RemoteObject[] };
  'Runtime.exceptionThrown': { exceptionDetails: { text: string; exception?: RemoteObject } };
  'Target.attachedToTarget': { sessionId: string; targetInfo: TargetInfo; waitingForDebugger: boolean };
  'Target.detachedFromTarget': { sessionId: string; targetId?: string };
  'Target.targetCrashed': { targetId: string; status: string; errorCode: number };
  'Target.targetDestroyed': { targetId: string };
  'Target.targetInfoChanged': { targetInfo: TargetInfo };
}

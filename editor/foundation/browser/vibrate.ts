/** Durations in milliseconds: vibration, pause, vibration... */
export const vibrationPatterns = {
  itemReadyToDrag: [30],
  dragStarted: [50],
  longPress: [40, 60, 40],
};

function vibrateDevice({ pattern }: { pattern: number[] }): void {
  try {
    navigator.vibrate?.(pattern);
  } catch (error) {
    console.warn('Vibration API not supported:', error);
  }
}

/** Null where the device vibrates by itself: a native mobile application, which this editor never is. */
export const vibrate: typeof vibrateDevice | null = vibrateDevice;

import { choice, identifier, number } from '../tables/parameters';
import type { ExtensionDeclaration } from './declarations';

const timer = identifier("Timer's name", 'scene', 'Timer');

export const time: ExtensionDeclaration = {
  name: 'BuiltinTime',
  fullName: 'Timers and time',
  help: 'Measure time, wait, and let the game run slower or faster.',
  category: 'General',
  icon: 'res/actions/time24.png',
  helpPath: '/all-features/timers-and-time',
  sections: [
    {
      group: 'Timers',
      icon: 'res/actions/time24.png',
      tools: 'time',
      conditions: {
        CompareTimer: {
          name: 'Value of a scene timer',
          help: 'Compare the time since a scene timer was started, in seconds. A timer that was never started stays at 0. To do something after 5 seconds, check for "≥ 5".',
          sentence: 'the timer {timer}',
          parameters: { timer },
          compares: { type: 'time', label: 'Time (seconds)' },
          call: 'getTimer',
        },
        TimerPaused: {
          name: 'Scene timer paused',
          help: 'Check if a scene timer is paused.',
          sentence: 'The timer {timer} is paused',
          parameters: { timer },
          call: 'isTimerPaused',
        },
      },
      actions: {
        ResetTimer: {
          name: 'Start (or reset) a scene timer',
          help: 'Start a scene timer at 0. One that is already running starts again: after a condition has found that its time is over, with what is over, so that events that repeat keep their pace.',
          sentence: 'Start (or reset) the timer {timer}',
          parameters: { timer },
          call: 'resetTimer',
        },
        PauseTimer: {
          name: 'Pause a scene timer',
          help: 'Pause a scene timer.',
          sentence: 'Pause the timer {timer}',
          parameters: { timer },
          call: 'pauseTimer',
        },
        ResumeTimer: {
          name: 'Resume a scene timer',
          help: 'Let a paused scene timer continue.',
          sentence: 'Resume the timer {timer}',
          parameters: { timer },
          call: 'resumeTimer',
        },
        RemoveTimer: {
          name: 'Delete a scene timer',
          help: 'Delete a scene timer that is no longer needed.',
          sentence: 'Delete the timer {timer}',
          parameters: { timer },
          call: 'removeTimer',
        },
      },
      numbers: {
        TimerElapsedTime: {
          name: 'Value of a scene timer',
          help: 'Return the time since a scene timer was started, in seconds, or 0 if it never was.',
          parameters: { timer },
          call: 'getTimer',
        },
      },
    },
    {
      group: 'Time',
      icon: 'res/actions/time24.png',
      tools: 'time',
      values: {
        TimeScale: {
          name: 'Time scale',
          subject: 'the time scale of the scene (1 is normal, 0.5 half as fast)',
          sentence: 'the time scale of the scene',
          value: { type: 'number', label: 'Time scale (1 is normal, 2 is twice as fast)' },
          get: 'getTimeScale',
          set: 'setTimeScale',
          action: 'ChangeTimeScale',
        },
      },
      actions: {
        Wait: {
          name: 'Wait',
          help: 'Wait before running the actions and sub-events that follow. The rest of the game goes on in the meantime. All rounds of a loop wait at the same time: to run them one after another, multiply the duration by the loop counter.',
          sentence: 'Wait {duration} seconds',
          parameters: { duration: number('Duration (in seconds)') },
          context: 'none',
          call: 'wait',
          waits: 'always',
        },
      },
      numbers: {
        TimeDelta: {
          name: 'Time since the last frame',
          help: 'Return how long the last frame took, in seconds. Multiply a speed by it to get the distance covered in one frame.',
          call: 'getTimeDelta',
        },
        TimeFromStart: {
          name: 'Time since the beginning of the scene',
          help: 'Return how long the scene has been running, in seconds.',
          call: 'getTimeFromStart',
        },
        CurrentTime: {
          name: 'Current time and date',
          help: "Return the year, the hour or another part of the date and time on the player's clock. The timestamp counts milliseconds.",
          parameters: {
            part: choice('What to return', [
              'year',
              'month',
              'day of the month',
              'day of the week',
              'hour',
              'minute',
              'second',
              'timestamp',
            ]),
          },
          context: 'none',
          call: 'getCurrentTime',
        },
      },
    },
  ],
};

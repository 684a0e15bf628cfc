/*
 * Lists what events can do with a video and ask of it, as plain data for `declareSections`. Each
 * entry pairs the texts shown to users with method names in `call` or `get`; these are the names
 * of methods of `VideoRuntimeObject`, so a method renamed there must be renamed here too. Small
 * builders fill in the shapes that repeat: `check` for yes or no questions, `compare` for
 * comparisons with a number, and `change` for setters.
 */
import { yesNo } from '@core/tables/parameters';
import type { Action, Condition, Section } from '@core/tables/sections';

/**
 * Exported because the extension also shows it as the icon of its group.
 */
export const smallIcon = 'JsPlatform/Extensions/videoicon16.png';

const number = (label: string) => ({ type: 'number', label });
/**
 * Used alone, it makes a condition whose `call` answers yes or no, such as `isPlayed`. `compare`
 * extends the same four fields.
 */
const check = (name: string, help: string, sentence: string, call: string): Condition => ({
  name,
  help,
  sentence,
  call,
});
/**
 * Here `call` names a getter that returns a number, and `compares` describes the number that users
 * compare it with. The label should therefore state the unit or range, as in "Volume to compare to
 * (0-100)".
 */
const compare = (name: string, help: string, sentence: string, label: string, call: string): Condition => ({
  ...check(name, help, sentence, call),
  compares: number(label),
});
/** Implemented by `get<property>` and `set<property>`. */
const change = (name: string, help: string, sentence: string, label: string, property: string): Action => ({
  name,
  help,
  sentence,
  changes: number(label),
  get: `get${property}`,
  call: `set${property}`,
});

/**
 * Conditions and actions have separate keys, so `Play` can be both the condition that calls
 * `isPlayed` and the action that calls `play`. `{object}` in a sentence is the leading parameter
 * added by the extension. For `change`, the last argument completes both method names:
 * "CurrentTime" gives `getCurrentTime` and `setCurrentTime`, so its capital letter matters. The
 * opacity entries are hidden in both lists; the object also declares an `Opacity` capability.
 */
export const instructions: Section[] = [
  {
    icon: 'JsPlatform/Extensions/videoicon24.png',
    smallIcon,
    isUnscoped: true,
    conditions: {
      Play: check('Is played', 'Check if a video is played.', '{object} is played', 'isPlayed'),
      Pause: check('Is paused', 'Check if the video is paused.', '{object} is paused', 'isPaused'),
      Loop: check('Is looped', 'Check if the video is looped.', '{object} is looped', 'isLooped'),
      Volume: compare(
        'Volume',
        'Compare the current volume of a video object.',
        'the volume',
        'Volume to compare to (0-100)',
        'getVolume',
      ),
      Mute: check('Is muted', 'Check if a video is muted.', '{object} is muted', 'isMuted'),
      Duration: compare(
        'Duration',
        'Compare the duration of a video object',
        'the duration (in seconds)',
        'Duration to compare to (in seconds)',
        'getDuration',
      ),
      CurrentTime: compare(
        'Current time',
        'Compare the current time of a video object',
        'the current time (in seconds)',
        'Time to compare to (in seconds)',
        'getCurrentTime',
      ),
      Ended: check('Is ended', 'Check if a video is ended', '{object} is ended', 'isEnded'),
      GetOpacity: {
        ...compare(
          'Opacity',
          'Compare the opacity of a video object',
          'the opacity',
          'Opacity to compare to (0-255)',
          'getOpacity',
        ),
        isHidden: true,
      },
      GetPlaybackSpeed: compare(
        'Playback speed ',
        'Compare the playback speed of a video object',
        'the playback speed',
        'Playback speed (1 by default)',
        'getPlaybackSpeed',
      ),
    },
    actions: {
      Play: {
        name: 'Play a video',
        help: 'Play a video (recommended file format is MPEG4, with H264 video codec and AAC audio codec).',
        sentence: 'Play the video of {object}',
        call: 'play',
      },
      Pause: {
        name: 'Pause a video',
        help: 'Pause the specified video.',
        sentence: 'Pause video {object}',
        call: 'pause',
      },
      Loop: {
        name: 'Loop a video',
        help: 'Loop the specified video.',
        sentence: 'Loop video of {object}: {loop}',
        parameters: { loop: yesNo('Activate loop') },
        call: 'setLoop',
      },
      Mute: {
        name: 'Mute a video',
        help: 'Mute, or unmute, the specified video.',
        sentence: 'Mute video of {object}: {mute}',
        parameters: { mute: yesNo('Activate mute') },
        call: 'mute',
      },
      SetTime: change(
        'Current time',
        'Set the time of the video',
        'the time',
        'Position (in seconds)',
        'CurrentTime',
      ),
      SetVolume: change(
        'Volume',
        'Set the volume of the video object.',
        'the volume',
        'Volume (0-100)',
        'Volume',
      ),
      SetOpacity: {
        ...change(
          'Set opacity',
          'Set opacity of the specified video object.',
          'the opacity',
          'Opacity (0-255)',
          'Opacity',
        ),
        isHidden: true,
      },
      SetPlaybackSpeed: change(
        'Set playback speed',
        'Set playback speed of the specified video object, (1 = the default speed, >1 = faster and <1 = slower).',
        'the playback speed',
        'Playback speed (1 by default)',
        'PlaybackSpeed',
      ),
    },
  },
];

/**
 * The numbers come from the same getters as the comparisons above, so an expression and its
 * condition agree on value and unit: volume from 0 to 100, times in seconds. `Opacity` is hidden
 * here too, in step with its condition and action.
 */
export const expressions: Section[] = [
  {
    icon: smallIcon,
    numbers: {
      Volume: {
        name: 'Get the volume',
        help: 'Get the volume of a video object, between 0 (muted) and 100 (maximum).',
        call: 'getVolume',
      },
      CurrentTime: {
        name: 'Get current time',
        help: 'Return the current time of a video object (in seconds).',
        call: 'getCurrentTime',
      },
      Duration: {
        name: 'Get the duration',
        help: 'Return the duration of a video object (in seconds).',
        call: 'getDuration',
      },
      Opacity: {
        name: 'Get current opacity',
        help: 'Return the opacity of a video object',
        isHidden: true,
        call: 'getOpacity',
      },
      PlaybackSpeed: {
        name: 'Get current playback speed',
        help: 'Return the playback speed of a video object',
        call: 'getPlaybackSpeed',
      },
    },
  },
];

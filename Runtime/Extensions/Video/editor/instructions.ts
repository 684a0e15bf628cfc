import type { InstructionRow } from '@core/tables/instructionTable';

export const smallIcon = 'JsPlatform/Extensions/videoicon16.png';
const icons = { icon: 'JsPlatform/Extensions/videoicon24.png', smallIcon };

type Texts = [name: string, fullName: string, description: string, sentence: string];

const instruction =
  (kind: 'action' | 'condition') =>
  (
    [name, fullName, description, sentence]: Texts,
    call: string,
    more?: Partial<InstructionRow>,
  ): InstructionRow => ({ ...icons, kind, name, fullName, description, sentence, call, ...more });
const action = instruction('action');
const condition = instruction('condition');
const expression = (name: string, fullName: string, description: string, call: string): InstructionRow => ({
  kind: 'number',
  name,
  fullName,
  description,
  icon: smallIcon,
  call,
});

const number = (label: string, getter?: string) => ({ operand: { type: 'number', label }, getter }) as const;
const yesOrNo = (label: string) => ({ parameters: [{ type: 'yesorno', label }] });

export const instructions: InstructionRow[] = [
  action(
    [
      'Play',
      'Play a video',
      'Play a video (recommended file format is MPEG4, with H264 video codec and AAC audio codec).',
      'Play the video of _PARAM0_',
    ],
    'play',
  ),
  action(['Pause', 'Pause a video', 'Pause the specified video.', 'Pause video _PARAM0_'], 'pause'),
  action(
    ['Loop', 'Loop a video', 'Loop the specified video.', 'Loop video of _PARAM0_: _PARAM1_'],
    'setLoop',
    yesOrNo('Activate loop'),
  ),
  action(
    ['Mute', 'Mute a video', 'Mute, or unmute, the specified video.', 'Mute video of _PARAM0_: _PARAM1_'],
    'mute',
    yesOrNo('Activate mute'),
  ),
  action(
    ['SetTime', 'Current time', 'Set the time of the video', 'the time'],
    'setCurrentTime',
    number('Position (in seconds)', 'getCurrentTime'),
  ),
  action(
    ['SetVolume', 'Volume', 'Set the volume of the video object.', 'the volume'],
    'setVolume',
    number('Volume (0-100)', 'getVolume'),
  ),
  condition(['Play', 'Is played', 'Check if a video is played.', '_PARAM0_ is played'], 'isPlayed'),
  condition(['Pause', 'Is paused', 'Check if the video is paused.', '_PARAM0_ is paused'], 'isPaused'),
  condition(['Loop', 'Is looped', 'Check if the video is looped.', '_PARAM0_ is looped'], 'isLooped'),
  condition(
    ['Volume', 'Volume', 'Compare the current volume of a video object.', 'the volume'],
    'getVolume',
    number('Volume to compare to (0-100)'),
  ),
  condition(['Mute', 'Is muted', 'Check if a video is muted.', '_PARAM0_ is muted'], 'isMuted'),
  condition(
    ['Duration', 'Duration', 'Compare the duration of a video object', 'the duration (in seconds)'],
    'getDuration',
    number('Duration to compare to (in seconds)'),
  ),
  condition(
    [
      'CurrentTime',
      'Current time',
      'Compare the current time of a video object',
      'the current time (in seconds)',
    ],
    'getCurrentTime',
    number('Time to compare to (in seconds)'),
  ),
  condition(['Ended', 'Is ended', 'Check if a video is ended', '_PARAM0_ is ended'], 'isEnded'),
  action(
    ['SetOpacity', 'Set opacity', 'Set opacity of the specified video object.', 'the opacity'],
    'setOpacity',
    { ...number('Opacity (0-255)', 'getOpacity'), isHidden: true },
  ),
  condition(['GetOpacity', 'Opacity', 'Compare the opacity of a video object', 'the opacity'], 'getOpacity', {
    ...number('Opacity to compare to (0-255)'),
    isHidden: true,
  }),
  action(
    [
      'SetPlaybackSpeed',
      'Set playback speed',
      'Set playback speed of the specified video object, (1 = the default speed, >1 = faster and <1 = slower).',
      'the playback speed',
    ],
    'setPlaybackSpeed',
    number('Playback speed (1 by default)', 'getPlaybackSpeed'),
  ),
  condition(
    [
      'GetPlaybackSpeed',
      'Playback speed ',
      'Compare the playback speed of a video object',
      'the playback speed',
    ],
    'getPlaybackSpeed',
    number('Playback speed (1 by default)'),
  ),
];

export const expressions: InstructionRow[] = [
  expression(
    'Volume',
    'Get the volume',
    'Get the volume of a video object, between 0 (muted) and 100 (maximum).',
    'getVolume',
  ),
  expression(
    'CurrentTime',
    'Get current time',
    'Return the current time of a video object (in seconds).',
    'getCurrentTime',
  ),
  expression(
    'Duration',
    'Get the duration',
    'Return the duration of a video object (in seconds).',
    'getDuration',
  ),
  {
    ...expression('Opacity', 'Get current opacity', 'Return the opacity of a video object', 'getOpacity'),
    isHidden: true,
  },
  expression(
    'PlaybackSpeed',
    'Get current playback speed',
    'Return the playback speed of a video object',
    'getPlaybackSpeed',
  ),
];

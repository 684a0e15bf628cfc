import { audio, number, yesNo } from '../tables/parameters';
import type { Action, Section } from '../tables/sections';
import type { ExtensionDeclaration } from './declarations';

const channel = { channel: number('Channel number') };
const volumeLabel = 'Volume (0-100)';
const howToPlay = {
  loop: yesNo('Repeat?', 'no'),
  volume: number(volumeLabel, '100'),
  pitch: number('Speed and pitch (1 is normal)', '1'),
};

/**
 * Sounds and musics are played in the same way. Musics are streamed, and each has channels of its own.
 *
 * @param Kind as it appears in the names of the instructions: `PlaySound`, `PlayMusic`
 */
function channels(Kind: 'Sound' | 'Music', file: string): Pick<Section, 'values' | 'conditions' | 'actions'> {
  const kind = Kind.toLowerCase();
  const onChannel = (name: string, help: string, sentence: string, call: string): Action => ({
    name,
    help,
    sentence,
    parameters: channel,
    call,
  });
  return {
    values: {
      [`${Kind}ChannelVolume`]: {
        name: `Volume of the ${kind} on a channel`,
        subject: `the volume of the ${kind} that plays on a channel`,
        sentence: `the volume of the ${kind} on channel {channel}`,
        parameters: channel,
        value: { type: 'number', label: volumeLabel },
        get: `get${Kind}Volume`,
        set: `set${Kind}Volume`,
      },
    },
    conditions: {
      [`${Kind}Playing`]: {
        name: `${Kind} playing`,
        help: `Check if the ${kind} on a channel is playing.`,
        sentence: `The ${kind} on channel {channel} is playing`,
        parameters: channel,
        call: `is${Kind}Playing`,
      },
      [`${Kind}Stopped`]: {
        name: `${Kind} stopped`,
        help: `Check if the ${kind} on a channel has ended or was stopped.`,
        sentence: `The ${kind} on channel {channel} has stopped`,
        parameters: channel,
        call: `is${Kind}Stopped`,
      },
    },
    actions: {
      [`Play${Kind}`]: {
        name: `Play a ${file}`,
        help: `Play a ${file}. To pause or stop it later, play it on a channel.`,
        sentence: `Play the ${kind} {file} (volume: {volume}, repeat: {loop})`,
        parameters: { file: audio('Audio file'), ...howToPlay },
        call: `play${Kind}`,
      },
      [`Play${Kind}OnChannel`]: {
        name: `Play a ${file} on a channel`,
        help: `Play a ${file} on a channel, so that events can pause, change or stop it. Whatever was playing on the channel stops.`,
        sentence: `Play the ${kind} {file} on channel {channel} (volume: {volume}, repeat: {loop})`,
        parameters: { file: audio('Audio file'), ...channel, ...howToPlay },
        call: `play${Kind}OnChannel`,
      },
      [`Pause${Kind}OnChannel`]: onChannel(
        `Pause the ${kind} of a channel`,
        `Pause the ${kind} that plays on a channel.`,
        `Pause the ${kind} on channel {channel}`,
        `pause${Kind}OnChannel`,
      ),
      [`Resume${Kind}OnChannel`]: onChannel(
        `Resume the ${kind} of a channel`,
        `Let the paused ${kind} of a channel continue.`,
        `Resume the ${kind} on channel {channel}`,
        `resume${Kind}OnChannel`,
      ),
      [`Stop${Kind}OnChannel`]: onChannel(
        `Stop the ${kind} of a channel`,
        `Stop the ${kind} that plays on a channel.`,
        `Stop the ${kind} on channel {channel}`,
        `stop${Kind}OnChannel`,
      ),
    },
  };
}

export const sounds: ExtensionDeclaration = {
  name: 'BuiltinAudio',
  fullName: 'Sounds and music',
  help: 'Play sounds and music, and change their volume.',
  category: 'Audio',
  icon: 'res/actions/sound_black.svg',
  helpPath: '/all-features/audio',
  sections: [
    { group: 'Sounds', icon: 'res/actions/sound_black.svg', tools: 'sound', ...channels('Sound', 'sound') },
    {
      group: 'Music',
      icon: 'res/actions/music_black.svg',
      tools: 'sound',
      ...channels('Music', 'music file'),
    },
    {
      group: 'Volume',
      icon: 'res/actions/sound_black.svg',
      tools: 'sound',
      values: {
        GlobalVolume: {
          name: 'Volume of the game',
          subject: 'the volume of the whole game',
          sentence: 'the volume of the game',
          value: { type: 'number', label: volumeLabel },
          get: 'getGlobalVolume',
          set: 'setGlobalVolume',
        },
      },
      actions: {
        StopAllSounds: {
          name: 'Stop all sounds and music',
          help: 'Stop everything that is playing.',
          sentence: 'Stop all sounds and music',
          call: 'stopAll',
        },
      },
    },
  ],
};

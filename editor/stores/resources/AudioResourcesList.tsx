/*
 * Shows audio files as rows above a single sound player that is shared by all of them. The
 * selection lives in the parent: a click on a row's play button reports the url, the parent passes
 * it back as the selected one, and the player then receives it as its source. Since loading takes
 * time, the wish to play is kept in a ref until the player says that the sound is there.
 */
import type { StoreResource } from '@editor/services/asset';
import { useCatalogue } from '@editor/services/Catalogue';
import { t } from '@foundation/i18n';
import { formatDurationInSeconds } from '@foundation/text/formatDurationInSeconds';
import { PlayButton } from '@ui/buttons/PlayButton';
import { Surface } from '@ui/layout/Surface';
import { SoundPlayer, type SoundPlayerHandle } from '@ui/media/SoundPlayer';
import { Text } from '@ui/text/Text';
import { textEllipsisStyle } from '@ui/text/textEllipsisStyle';
import { useRef } from 'react';
import { CreditedNames } from '../assets/CreditedNames';
import { stores } from '../stores';
import { ResourceRows } from './ResourceRows';
import type { ResourcesProps } from './ResourceStore';

/**
 * Turns "CC0, click for details" into "CC0". A license without that ending is left as it is.
 */
const getShortLicense = ({ license }: StoreResource): string => license.replace(', click for details', '');

/** Sounds and music, and a player for the selected one. */
export function AudioResourcesList(props: ResourcesProps) {
  const { resources, selectedUrl, onSelect } = props;
  const credits = useCatalogue(stores.assets)?.authors ?? [];
  const player = useRef<SoundPlayerHandle>(null);
  /** The sound that plays once it has loaded, unless another one is selected before. */
  const awaitedUrl = useRef<string | null>(null);
  // Without a selection this is -1, so the selected resource is undefined and the player gets null
  // as its source.
  const selectedIndex = resources.findIndex(({ url }) => url === selectedUrl);
  const selected = resources[selectedIndex];

  const play = ({ url }: StoreResource) => {
    // The selected sound is in the player already and would not load again, so it is started
    // directly. Another one has to wait for its load.
    if (url === selectedUrl) player.current?.playPause(true);
    else awaitedUrl.current = url;
    onSelect(url);
  };
  // Gives undefined where there is nowhere to go. On the first sound, back is max(0, -1) = 0, the
  // selected index itself; on the last, forward finds no resource. With nothing selected, both
  // lead to index 0.
  const skipTo = (index: number) => {
    const resource = resources[index];
    return resource && index !== selectedIndex ? () => onSelect(resource.url) : undefined;
  };
  return (
    <div style={{ display: 'flex', flexDirection: 'column', flex: 1, minWidth: 0 }}>
      <ResourceRows
        {...props}
        label={t('Sounds')}
        rowHeight={66}
        empty={t('Your search and filters did not return any result.')}
        renderRow={(resource) => (
          <div style={{ display: 'flex', alignItems: 'center', gap: 12, height: '100%', padding: '0 12px' }}>
            <PlayButton isPlaying={false} onClick={() => play(resource)} />
            <div style={{ flex: 1, minWidth: 0 }}>
              <Text noMargin size="sub-title" style={textEllipsisStyle}>
                {resource.name}
              </Text>
              <Text noMargin size="body-small" color="secondary" style={textEllipsisStyle}>
                {[resource.authors.join(', '), getShortLicense(resource)].filter(Boolean).join(' - ')}
              </Text>
            </div>
            <Text noMargin noShrink color="secondary">
              {formatDurationInSeconds(resource.metadata?.duration ?? 0)}
            </Text>
          </div>
        )}
      />
      <Surface background="dark">
        <SoundPlayer
          ref={player}
          soundSrc={selected?.url ?? null}
          title={selected?.name}
          subtitle={
            selected && (
              <>
                <CreditedNames names={selected.authors} known={credits} />
                {selected.authors.length > 0 && ' - '}
                {getShortLicense(selected)}
              </>
            )
          }
          onSoundLoaded={() => {
            // Sounds that were selected by skipping or by a click on the row were never awaited,
            // so this doesn't start them.
            if (awaitedUrl.current === selectedUrl) player.current?.playPause(true);
            // Cleared after any load, or a sound that was passed over would start by itself when
            // it is selected later.
            awaitedUrl.current = null;
          }}
          onSkipBack={skipTo(Math.max(0, selectedIndex - 1))}
          onSkipForward={skipTo(selectedIndex + 1)}
        />
      </Surface>
    </div>
  );
}

/*
 * Shows images, sounds, a media gallery and user entries without needing a sound file. The sound
 * is computed in memory as a WAV file, turned into an object URL, and then shared by the player
 * and the gallery.
 */
import { CollaboratorRow } from '@editor/account/collaborators/CollaboratorRow';
import { useMemo } from 'react';
import { PlayButton } from '../../buttons/PlayButton';
import { UserChip } from '../../chips/UserChip';
import { ImagePreview } from '../../media/ImagePreview';
import { MediaGallery } from '../../media/MediaGallery';
import { SoundPlayer } from '../../media/SoundPlayer';
import { drawing } from '../drawing';
import { Example } from '../Example';

/** A second of a tone that fades. */
function makeSound() {
  // Samples per second, and also the number of samples. With one byte per sample and one channel
  // it is the size of the data in bytes too, so the header reuses it.
  const rate = 8000;
  // Unsigned 8-bit audio rests at 128. The swing starts near 100 and shrinks evenly to almost
  // nothing, about 50 at index 4000, so values stay between 28 and 228 and fit a byte.
  const samples = Uint8Array.from({ length: rate }, (_, index) =>
    Math.round(128 + 100 * (1 - index / rate) * Math.sin((index * 440 * 2 * Math.PI) / rate)),
  );
  const header = new DataView(new ArrayBuffer(44));
  const write = (offset: number, text: string) => {
    for (const [index, letter] of [...text].entries()) header.setUint8(offset + index, letter.charCodeAt(0));
  };
  write(0, 'RIFF');
  // The size excludes the first 8 bytes: 44 + 8000 - 8 = 8036. The true argument selects
  // little-endian, which WAV requires.
  header.setUint32(4, 36 + rate, true);
  write(8, 'WAVEfmt ');
  header.setUint32(16, 16, true);
  header.setUint16(20, 1, true);
  header.setUint16(22, 1, true);
  header.setUint32(24, rate, true);
  header.setUint32(28, rate, true);
  header.setUint16(32, 1, true);
  header.setUint16(34, 8, true);
  write(36, 'data');
  header.setUint32(40, rate, true);
  return URL.createObjectURL(new Blob([header, samples], { type: 'audio/wav' }));
}

export function Media() {
  // Made once per mount; calling makeSound on each render would create another blob and hand the
  // player a new URL.
  const sound = useMemo(makeSound, []);
  return (
    <>
      <Example title="ImagePreview">
        <ImagePreview
          resourceName="A drawing"
          imageResourceSource={drawing}
          isImageResourceSmooth
          fixedHeight={200}
        />
      </Example>
      <Example title="SoundPlayer">
        <div style={{ width: '100%' }}>
          <SoundPlayer
            soundSrc={sound}
            title="Jump"
            subtitle="Sound effects"
            onSoundLoaded={() => {}}
            onSkipForward={() => {}}
          />
          <SoundPlayer soundSrc={null} onSoundLoaded={() => {}} />
        </div>
        <PlayButton isPlaying onClick={() => {}} />
      </Example>
      <Example title="MediaGallery">
        <div style={{ width: 360 }}>
          <MediaGallery
            altTextTemplate="Screenshot {mediaIndex}"
            mediaItems={[
              { kind: 'image', url: drawing },
              { kind: 'image', url: `${drawing}#2` },
              { kind: 'audio', url: sound },
            ]}
          />
        </div>
      </Example>
      <Example title="CollaboratorRow and UserChip">
        <div style={{ width: 420 }}>
          <CollaboratorRow
            username="ada"
            fullName="Ada Byron"
            email="ada@example.com"
            level="writer"
            onDelete={() => {}}
          />
        </div>
        <UserChip user={{ id: '1', username: 'ada' }} isClickable />
      </Example>
    </>
  );
}

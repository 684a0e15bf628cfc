/*
 * Shows a game's picture in a frame, and in the editable variant lets a signed-in user replace it.
 * A replacement asks for a signed address, sends the file there, and then stores the public
 * address on the game. The updated game goes to the parent through onGameUpdated, and the new
 * picture appears when the parent passes its thumbnailUrl back down.
 */
import { useAuthenticatedUser } from '@editor/account/AuthenticatedUserContext';
import { type Game, gameApi } from '@editor/services/game';
import { reloadIfFailed } from '@editor/services/lostAnswers';
import type { Session } from '@editor/services/makeServiceClient';
import { sendBlob } from '@foundation/files/uploads';
import { msg, t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { failureAlert } from '@ui/dialogs/failureAlert';
import { useAlertDialogs } from '@ui/dialogs/useAlertDialogs';
import { Surface, type SurfaceBackground } from '@ui/layout/Surface';
import { ImageWithFallback } from '@ui/media/ImageWithFallback';
import { Text } from '@ui/text/Text';
import { useWindowSize } from '@ui/window/useWindowSize';
import { useRef, useState } from 'react';
import { useUserGames } from './UserGames';

/**
 * Used for the file chooser and again in update, because the accept attribute is a hint that the
 * user can get around.
 */
const pictureTypes = ['image/png', 'image/jpeg', 'image/webp'];

interface GameThumbnailProps {
  gameName: string;
  thumbnailUrl: string | null;
  background?: SurfaceBackground;
  fullWidthOnMobile?: boolean;
  /** In pixels. */
  width?: number;
}

/** The picture of a game, with the sides 16 to 9. */
export function GameThumbnail(props: GameThumbnailProps) {
  const { gameName, thumbnailUrl, background = 'light' } = props;
  const { isMobile, isLandscape } = useWindowSize();
  // On an upright phone, fullWidthOnMobile wins over a given width. Otherwise the width counts,
  // and without one it is 150 on an upright phone and 272 elsewhere, which makes the frame 153
  // pixels high.
  const isPhoneUpright = isMobile && !isLandscape;
  return (
    <Surface
      background={background}
      style={{
        display: 'flex',
        alignItems: 'center',
        justifyContent: 'center',
        flexShrink: 0,
        overflow: 'hidden',
        aspectRatio: '16 / 9',
        borderRadius: 8,
        width:
          isPhoneUpright && props.fullWidthOnMobile ? '100%' : (props.width ?? (isPhoneUpright ? 150 : 272)),
      }}
    >
      {thumbnailUrl ? (
        <ImageWithFallback
          src={thumbnailUrl}
          alt={gameName}
          title={gameName}
          style={{ width: '100%', height: '100%', objectFit: 'cover' }}
        />
      ) : (
        <Text noMargin color="secondary">
          {t('No thumbnail')}
        </Text>
      )}
    </Surface>
  );
}

/** Rejects when the picture didn't arrive. */
async function uploadThumbnail(gameId: string, picture: File, session: Session): Promise<Game> {
  const { signedUrls } = await gameApi('POST /resource-signed-url', {
    body: { uploadType: 'game-thumbnail', files: [{ contentType: picture.type }] },
  });
  // One file was asked for, so the first address is the one that belongs to it.
  const [target] = signedUrls;
  if (!target) throw new Error('No signed url returned');
  const status = await sendBlob(picture, target.signedUrl, { method: 'PUT', contentType: picture.type });
  // sendBlob hands back the status, so a refusal has to be turned into an error here. Otherwise
  // the game would be given the address of a picture that never arrived.
  if (status < 200 || status >= 300) throw new Error(`The upload was refused with status ${status}.`);
  // Has to be last: until this request the game keeps its old picture, so a failure in the steps
  // before leaves it as it was.
  return gameApi('PATCH /game/:id', {
    path: { id: gameId },
    body: { thumbnailUrl: target.publicUrl },
    session,
  });
}

interface EditableGameThumbnailProps extends GameThumbnailProps {
  gameId: string;
  disabled?: boolean;
  onGameUpdated(game: Game): void;
  /**
   * Called with true before the upload and with false after it, whether it succeeded or not.
   */
  onUpdatingGame(isUpdating: boolean): void;
}

/** Shows the picture, and lets the owner replace it. */
export function EditableGameThumbnail({
  gameId,
  disabled,
  onGameUpdated,
  onUpdatingGame,
  ...thumbnailProps
}: EditableGameThumbnailProps) {
  const session = useAuthenticatedUser((user) => user.session);
  const { fetchGamesAgain } = useUserGames();
  const { showAlert } = useAlertDialogs();
  const fileInput = useRef<HTMLInputElement>(null);
  const [isUpdating, setIsUpdating] = useState(false);

  // Keeps the button's own state and what the parent knows in step.
  const setUpdating = (value: boolean) => {
    setIsUpdating(value);
    onUpdatingGame(value);
  };
  const update = async (input: HTMLInputElement) => {
    // Has to be read before the value is cleared, since clearing also empties the list of files.
    // The File itself stays usable.
    const picture = input.files?.[0];
    // Lets the same file be chosen again.
    input.value = '';
    // There is no picture when the choice was cancelled.
    if (!picture || !session) return;
    // A file whose type the browser can't tell has an empty type, and is turned away like a GIF.
    if (!pictureTypes.includes(picture.type)) {
      await showAlert({
        title: msg('Invalid file'),
        message: msg('Only PNG, JPEG and WEBP files are supported.'),
      });
      return;
    }
    setUpdating(true);
    try {
      // When the upload rejects, onGameUpdated isn't called and the parent keeps the game that it
      // has.
      onGameUpdated(await reloadIfFailed(uploadThumbnail(gameId, picture, session), fetchGamesAgain));
    } catch (error) {
      console.error('Error while updating thumbnail:', error);
      void showAlert(
        failureAlert(
          msg('Cannot update thumbnail'),
          error,
          msg("The game's thumbnail on the games website could not be updated."),
        ),
      );
    } finally {
      // Without this in the finally, a failed upload would leave the button disabled.
      setUpdating(false);
    }
  };

  const getLabel = () => {
    if (isUpdating) return t('Updating...');
    return thumbnailProps.thumbnailUrl ? t('Change thumbnail') : t('Select a thumbnail');
  };
  // The input is hidden and the button clicks it through the ref. As the button is disabled during
  // an update, it can't start a second one alongside.
  return (
    <div style={{ display: 'flex', flexDirection: 'column', alignItems: 'center', gap: 8 }}>
      <GameThumbnail {...thumbnailProps} />
      <input
        ref={fileInput}
        type="file"
        hidden
        accept={pictureTypes.join(',')}
        onChange={(event) => void update(event.currentTarget)}
      />
      <RaisedButton
        primary
        label={getLabel()}
        disabled={disabled || isUpdating || !session}
        onClick={() => fileInput.current?.click()}
      />
    </div>
  );
}

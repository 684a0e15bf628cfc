import { t } from '@foundation/i18n';
import { Store } from '@foundation/Store';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useLayoutEffect, useRef } from 'react';

/** Where the game is seen, in the window; null while no editor shows it. */
export const holeStore = new Store<{ rect: DOMRect | null }>({ rect: null });

export const getEmbeddedGameFrameHoleRect = (): DOMRect | null => holeStore.getState().rect;

interface EmbeddedGameFrameHoleProps {
  isActive: boolean;
  showRestartInGameEditorAfterErrorButton: boolean;
  onRestartInGameEditor(reason: string): void;
}

/** Fills its positioned parent with nothing: the game's iframe lies below the editors, and gets the pointer here. */
export function EmbeddedGameFrameHole(props: EmbeddedGameFrameHoleProps) {
  const { isActive } = props;
  const hole = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    const element = hole.current;
    if (!isActive || !element) return;
    const measure = () => holeStore.update({ rect: element.getBoundingClientRect() });
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    measure();
    return () => {
      observer.disconnect();
      holeStore.update({ rect: null });
    };
  }, [isActive]);

  return (
    <div
      ref={hole}
      id={isActive ? 'instances-editor-embedded-game-frame-hole' : undefined}
      style={{ position: 'absolute', inset: 0 }}
    >
      {props.showRestartInGameEditorAfterErrorButton && (
        <div style={{ position: 'absolute', top: 8, right: 8, pointerEvents: 'auto' }}>
          <RaisedButton
            primary
            label={t('Restart 3D editor')}
            onClick={() => props.onRestartInGameEditor('relaunched-manually-after-error')}
          />
        </div>
      )}
    </div>
  );
}

/*
 * Renders the primary button that passes its template's id to the function of useOpenGameTemplate,
 * which starts a new game from it.
 */
import { t } from '@foundation/i18n';
import { RaisedButton } from '@ui/buttons/RaisedButton';
import { useOpenGameTemplate } from './useOpenGameTemplate';

/** For a template that the user owns. */
export function OpenGameTemplateButton({ id }: { id: string }) {
  const openGameTemplate = useOpenGameTemplate();
  return (
    <RaisedButton
      primary
      id="open-game_template"
      label={t('Open template')}
      onClick={() => openGameTemplate(id)}
    />
  );
}

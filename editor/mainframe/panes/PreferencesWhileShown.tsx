import { PreferencesContext } from '@foundation/preferences/PreferencesContext';
import { type ReactNode, useContext, useState } from 'react';

interface PreferencesWhileShownProps {
  isShown: boolean;
  children: ReactNode;
}

/** Many things are preferences, recent files among them. Hidden editors don't render again for each that changes. */
export function PreferencesWhileShown({ isShown, children }: PreferencesWhileShownProps) {
  const latest = useContext(PreferencesContext);
  const [lastShown, setLastShown] = useState(latest);
  if (isShown && lastShown !== latest) setLastShown(latest);
  return <PreferencesContext value={isShown ? latest : lastShown}>{children}</PreferencesContext>;
}

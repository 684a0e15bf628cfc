import { type ReactElement, useEffect, useState } from 'react';
import type { AppRoot } from './startEditorPage';

export function Bootstrapper({ loadAppRoot }: { loadAppRoot: () => Promise<AppRoot> }) {
  const [app, setApp] = useState<ReactElement | null>(null);
  useEffect(() => {
    void loadAppRoot().then((root) => setApp(root.create()));
  }, []);
  return app;
}

import { BasePreviewDebuggerServer } from '@editor/preview/BasePreviewDebuggerServer';
import { expect, test } from 'vitest';
import { DebuggerSession, getSelectedGame } from './DebuggerSession';

class Previews extends BasePreviewDebuggerServer {
  override async startServer() {}
  protected override sendToPreview() {}
  protected override disconnectPreviews() {}
  open = (id: string) => this.addPreview(id);
}

test('a game that connects while the tab is being drawn is the selected one', () => {
  const previews = new Previews();
  const session = new DebuggerSession(previews);
  previews.open('game');
  session.connect();
  expect(getSelectedGame(session.store.getState())).not.toBeNull();
});

import type { MessageBoxOptions } from '../api';
import { html, renderPage } from './html';

export const getButtons = ({ buttons }: MessageBoxOptions): string[] => (buttons?.length ? buttons : ['OK']);

/** What closing a box means that says nothing about it: a "Cancel" or "No", else its first button. */
export function getCancelId(options: MessageBoxOptions): number {
  const buttons = getButtons(options).map((label) => label.toLowerCase());
  return options.cancelId ?? Math.max(0, buttons.indexOf(buttons.includes('cancel') ? 'cancel' : 'no'));
}

/** Each button is an answer: the page is left for "?answer=1". */
export function renderMessageBox(options: MessageBoxOptions, applicationName: string): string {
  const cancelId = getCancelId(options);
  const defaultId = options.defaultId ?? 0;
  const buttons = getButtons(options).map(
    (label, index) =>
      html`<button name="answer" value="${index}" ${index === defaultId && html`class="main" autofocus`} ${index === cancelId && html`data-cancel`}>${label}</button>`,
  );
  return renderPage(
    options.title ?? applicationName,
    html`<main role="alertdialog"><h1>${options.message}</h1><p>${options.detail}</p></main>
      <form><footer>${buttons}</footer></form>`,
  );
}

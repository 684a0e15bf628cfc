import type { MessageBoxOptions } from '../api';
import { type DialogPage, html } from './html';

const getButtons = ({ buttons }: MessageBoxOptions): string[] => (buttons?.length ? buttons : ['OK']);

/** The default result of closing a box: a "Cancel" or "No" button, else the first. */
export function getCancelId(options: MessageBoxOptions): number {
  const buttons = getButtons(options).map((label) => label.toLowerCase());
  return options.cancelId ?? Math.max(0, buttons.indexOf(buttons.includes('cancel') ? 'cancel' : 'no'));
}

/** Each button is an answer: the page navigates to "?answer=1". */
export function renderMessageBox(options: MessageBoxOptions, applicationName: string): DialogPage {
  const cancelId = getCancelId(options);
  const defaultId = options.defaultId ?? 0;
  const buttons = getButtons(options).map(
    (label, index) =>
      html`<button name="answer" value="${index}" ${index === defaultId && html`class="main" autofocus`} ${index === cancelId && html`data-cancel`}>${label}</button>`,
  );
  return {
    title: options.title ?? applicationName,
    body: html`<main role="alertdialog"><h1>${options.message}</h1><p>${options.detail}</p></main>
      <form><footer>${buttons}</footer></form>`,
  };
}

const countLines = (text: string, lineLength: number): number =>
  text.split('\n').reduce((lines, line) => lines + Math.max(1, Math.ceil(line.length / lineLength)), 0);

/** The size of the page that holds all of it; the longest texts scroll. */
export function getMessageBoxSize({ message, detail }: MessageBoxOptions): { width: number; height: number } {
  const text = countLines(message, 50) * 22 + (detail ? 6 + countLines(detail, 58) * 21 : 0);
  return { width: 460, height: Math.min(560, 110 + text) };
}

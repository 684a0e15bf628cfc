/*
 * Hands `run-npm-script` requests to `runNpmScript` without waiting; the page that asked gets no
 * answer.
 */
import type { Feature, MainProcess } from '../mainProcess';
import { runNpmScript } from './runNpmScript';

export function registerProjectScripts({ shell, channels, log }: MainProcess): Feature {
  channels.on('run-npm-script', (_, script) => void runNpmScript(script, shell.platform, log));
  return {};
}

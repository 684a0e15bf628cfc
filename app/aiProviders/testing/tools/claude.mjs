/*
 * Stands in for the `claude` command-line tool, with handlers that `runTool` picks by the leading
 * arguments.
 */
import { expectArguments, runTool } from './runTool.mjs';

await runTool('claude', {
  'auth status': ({ getState }) => {
    const { isSignedIn } = getState();
    console.log(JSON.stringify({ loggedIn: isSignedIn, ...(isSignedIn && { authMethod: 'claude.ai' }) }));
  },
  'auth login': ({ logIn }) => logIn('https://claude.ai/oauth/authorize?client_id=test&state=abc'),
  '-p': ({ design }, rest) => {
    const isolation = ['--tools', '', '--strict-mcp-config', '--no-session-persistence'];
    expectArguments(rest, [...isolation, '--output-format', 'text']);
    // Without an argument, `design` takes the prompt from the standard input.
    return design();
  },
});

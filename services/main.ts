/** `npm run services`: the online services on this computer, for the editor in `npm start`. */
import { people } from './people';
import { startPlatform } from './platform/startPlatform';
import { startServices } from './startServices';

/**
 * Both servers are awaited before anything is printed, since the text below needs the addresses
 * that they report.
 */
const { url, state } = await startServices({ port: Number(process.env['PORT'] ?? 8787) });
const platform = await startPlatform({ port: Number(process.env['PLATFORM_PORT'] ?? 8788) });
console.log(`The online services are at ${url}, and the games platform is at ${platform.url}. In another terminal, start
the editor with them; leave out one of the variables to do without it:

  KELVARO_SERVICES_URL=${url} KELVARO_PLATFORM_URL=${platform.url} npm start
  KELVARO_SERVICES_URL=${url} npm run develop:web

You can log in as:

${Object.values(people)
  .map(({ email, password }) => `  ${email}, with the password ${password}`)
  .join('\n')}

What they remember is gone when you stop them with Ctrl+C. E-mails that they would send appear here.`);

/** The local server has no mail server. */
let shownMails = 0;
// Twice a second, this prints the mails that were added at the end of the list since the last
// round.
setInterval(() => {
  for (const { to, subject, link } of state.mails.slice(shownMails))
    console.log(`\nTo ${to}: ${subject}\n  ${link}`);
  // With 2 mails shown and 5 in the list, `slice(2)` prints three and the count becomes 5. Nothing
  // is awaited in between, so no mail can slip in uncounted.
  shownMails = state.mails.length;
}, 500);

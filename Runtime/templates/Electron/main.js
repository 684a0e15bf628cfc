/** Opens the game in a window of its own. */
const { join, sep } = require('node:path');
const { pathToFileURL } = require('node:url');
const { app, BrowserWindow, net, protocol, shell } = require('electron');
const { productName, window: size } = require('./package.json');

// A page from a file may load no others, so the game gets an address of its own. Saved data belongs to it.
protocol.registerSchemesAsPrivileged([
  { scheme: 'game', privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true } },
]);

function openFile({ url }) {
  const path = join(__dirname, decodeURIComponent(new URL(url).pathname));
  if (!path.startsWith(__dirname + sep)) return new Response(null, { status: 404 });
  return net.fetch(pathToFileURL(path).href);
}

app.whenReady().then(() => {
  protocol.handle('game', openFile);
  const window = new BrowserWindow({
    ...size,
    title: productName,
    useContentSize: true,
    autoHideMenuBar: true,
    backgroundColor: '#000000',
  });
  window.setMenu(null);
  // Links lead to the browser, not away from the game.
  window.webContents.setWindowOpenHandler(({ url }) => {
    if (/^https?:/.test(url)) shell.openExternal(url);
    return { action: 'deny' };
  });
  window.loadURL('game://game/index.html');
});

app.on('window-all-closed', () => app.quit());

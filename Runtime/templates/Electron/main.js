/** Opens the game in a window of its own. */
const { mkdirSync } = require('node:fs');
const { mkdir, writeFile } = require('node:fs/promises');
const { dirname, join, parse, resolve, sep } = require('node:path');
const { pathToFileURL } = require('node:url');
const { app, BrowserWindow, Menu, net, protocol, shell } = require('electron');
const { productName, window: size, mayRunTwice, dependencies = {} } = require('./package.json');
const usesSteam = 'steamworks.js' in dependencies;
if (usesSteam) require('./steam');

/** Windows refuses some characters in names, and takes what follows a colon for a hidden part of the file. */
const nameFile = (text) => (process.platform === 'win32' ? text.replace(/[<>:"|?*]/g, '_') : text);

// The folder of saved data is named after the game.
const folderName = nameFile(productName);
if (folderName !== productName) {
  const folder = join(app.getPath('appData'), folderName);
  mkdirSync(folder, { recursive: true });
  app.setPath('userData', folder);
}

// A second copy would find the saved data locked, and lose what it saves. The first one comes to the front instead.
if (!mayRunTwice && !app.requestSingleInstanceLock()) app.exit();

// A page from a file may load no others, so the game gets an address of its own. Saved data belongs to it.
protocol.registerSchemesAsPrivileged([
  { scheme: 'game', privileges: { standard: true, secure: true, supportFetchAPI: true, stream: true } },
]);

async function openFile({ url, headers }) {
  const path = join(__dirname, decodeURIComponent(new URL(url).pathname));
  if (!path.startsWith(__dirname + sep)) return new Response(null, { status: 404 });
  const response = await net.fetch(pathToFileURL(path).href);
  // Music that starts at an offset is asked for from there on.
  const start = Number(/^bytes=(\d+)-$/.exec(headers.get('range'))?.[1]);
  if (!response.ok || !start) return response;
  const file = await response.blob();
  if (start >= file.size)
    return new Response(null, { status: 416, headers: { 'Content-Range': `bytes */${file.size}` } });
  const rest = file.slice(start);
  return new Response(rest, {
    status: 206,
    headers: {
      'Content-Type': file.type,
      'Content-Length': rest.size,
      'Content-Range': `bytes ${start}-${file.size - 1}/${file.size}`,
    },
  });
}

/** For the "Take screenshot" action. Relative paths start in the user's pictures. */
async function saveScreenshot(request) {
  try {
    const wanted = resolve(app.getPath('pictures'), new URL(request.url).searchParams.get('path'));
    const { root } = parse(wanted);
    const path = root + nameFile(wanted.slice(root.length));
    if (!/\.png$/i.test(path)) throw new Error('Screenshots are PNG files.');
    await mkdir(dirname(path), { recursive: true });
    await writeFile(path, Buffer.from(await request.arrayBuffer()));
    return new Response(null, { status: 204 });
  } catch (error) {
    return new Response(error.message, { status: 500 });
  }
}

app.whenReady().then(() => {
  // A Mac has one menu for all windows. The default one would start the game anew at Cmd+R.
  if (process.platform === 'darwin')
    Menu.setApplicationMenu(
      Menu.buildFromTemplate([
        { role: 'appMenu' },
        { role: 'editMenu' },
        { label: 'View', submenu: [{ role: 'togglefullscreen' }] },
        { role: 'windowMenu' },
      ]),
    );
  protocol.handle('game', (request) => (request.method === 'PUT' ? saveScreenshot : openFile)(request));
  const window = new BrowserWindow({
    ...size,
    title: productName,
    useContentSize: true,
    autoHideMenuBar: true,
    backgroundColor: '#000000',
    webPreferences: usesSteam ? { preload: join(__dirname, 'steamPreload.js') } : {},
  });
  window.setMenu(null);
  // Links lead to the browser, not away from the game.
  window.webContents.setWindowOpenHandler(({ url }) => {
    if (/^https?:/.test(url)) shell.openExternal(url);
    return { action: 'deny' };
  });
  window.loadURL('game://game/index.html');
  app.on('second-instance', () => {
    if (window.isMinimized()) window.restore();
    window.focus();
  });
});

app.on('window-all-closed', () => app.quit());

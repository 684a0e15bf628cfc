/** Lets the game ask Steam, which only the main process can load. */
const { contextBridge, ipcRenderer } = require('electron');

contextBridge.exposeInMainWorld('steamBridge', {
  call: (name, ...values) => ipcRenderer.sendSync('steam-call', name, values),
  request: (name, ...values) => ipcRenderer.invoke('steam-request', name, values),
});

// Ends this process when its parent has ended. npm runs commands in a shell, which doesn't forward signals.
// `node --import` loads this file first, because the shell can also end while slow packages are loading.

const parentId = process.ppid;
const parentCheck = setInterval(() => {
  if (process.ppid === parentId) return;
  clearInterval(parentCheck);
  process.kill(process.pid, 'SIGTERM');
}, 500).unref();

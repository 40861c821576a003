// Baseline: a WebSocket server that returns all messages.

import { WebSocketServer } from 'ws';

const server = new WebSocketServer({ host: '127.0.0.1', port: 0 });
server.on('connection', (socket) => socket.on('message', (data) => socket.send(data)));
server.on('listening', () => console.log(`http://localhost:${(server.address() as { port: number }).port}/`));

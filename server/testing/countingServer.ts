// A server process for tests that kill it. The message "add" counts in the player's data how often each number was
// added.

import { WebSocketServer } from 'ws';
import { defineStoredValues, valuePerId } from '../../src/data/defineStoredValues';
import { type BinaryHandler, GameServer } from '../game';
import { Connection } from '../net/connection';
import { Store } from '../player/store';

const AddCounts = defineStoredValues(999, { at: valuePerId(() => 0) });

const add: BinaryHandler = ({ player }, reader, reply) => {
  const number = reader.readInt();
  player.set(AddCounts.at(number), player.get(AddCounts.at(number)) + 1);
  reply.writeInt(number);
};

const folder = process.argv[2];
const store = new Store(folder);
const uid = store.findPlayer('guest', 1)?.uid ?? store.createPlayer('guest', 1, 'guest', 0);
const game = new GameServer(
  store,
  { port: 0, dataDir: folder, isDeveloperMode: false },
  { binaryHandlers: { add } },
);
const server = new WebSocketServer({ port: 0 });
server.on('listening', () => process.send!((server.address() as { port: number }).port));
server.on('connection', (socket) => new Connection(socket, game, {} as never, '').bind(uid));

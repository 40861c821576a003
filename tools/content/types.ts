import { execFile } from 'node:child_process';
import path from 'node:path';
import { promisify } from 'node:util';
import { CONTENT_DIR, ROOT_DIR } from './paths';
import { ContentError } from './report';
import { listInputFiles, recordInputFiles } from './stepFiles';

const TSC = path.join(ROOT_DIR, 'node_modules/typescript/bin/tsc');

/** Build step: reports content that doesn't match its types, such as misspelt names and missing fields. */
export async function checkTypes(projectDir = ROOT_DIR): Promise<void> {
  // Runs the step again when there are new files.
  listInputFiles(CONTENT_DIR, /\.tsx?$/);
  const command = [TSC, '-p', 'tsconfig.content.json', '--listFiles'];
  // Rejects if there are type errors. The rejection has the output, too.
  const { stdout }: { stdout: string } = await promisify(execFile)(process.execPath, command, {
    cwd: projectDir,
  }).catch((error) => error);
  // The details of an error are on indented lines.
  const entries = stdout.split(/\r?\n(?! )/);
  recordInputFiles(...entries.filter((entry) => path.isAbsolute(entry) && !entry.includes('node_modules')));
  const errors = entries.filter((entry) => entry.startsWith('content/'));
  if (errors.length > 0) throw new ContentError(errors.join('\n'));
}

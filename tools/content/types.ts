import { execFile } from 'node:child_process';
import fs from 'node:fs';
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
  // `FORCE_COLOR` would make the output pretty, so that no error is found below.
  const command = [TSC, '-p', 'tsconfig.content.json', '--listFiles', '--pretty', 'false'];
  // Rejects if there are type errors. The rejection has the output, too.
  const { stdout, stderr } = await promisify(execFile)(process.execPath, command, {
    cwd: projectDir,
  }).catch((error) => error as { stdout: string; stderr: string });
  // The details of an error are on indented lines.
  const entries = stdout.split(/\r?\n(?! )/);
  const errors = entries.filter((entry) => entry.startsWith('content/'));
  if (errors.length > 0) throw new ContentError(errors.join('\n'));
  const files = entries.filter((entry) => path.isAbsolute(entry));
  // The list follows the errors, so it is missing if the process was killed.
  if (files.length === 0) throw new Error(`the type check failed: ${stdout}${stderr}`);
  const ownFiles = files.filter((file) => !file.includes('node_modules'));
  // TypeScript's paths contain "/" on Windows, and symbolic links in the path of the project.
  recordInputFiles(...ownFiles.map((file) => fs.realpathSync(file)));
}

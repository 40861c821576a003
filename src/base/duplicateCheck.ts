/** Returns a function that throws if an ID is used twice. For IDs in stored data and tables. */
export function createDuplicateCheck(idType: string): (id: number | string, name: string) => void {
  const names = new Map<number | string, string>();
  return (id, name) => {
    if (names.has(id)) throw new Error(`${names.get(id)} and ${name} both have the ${idType} ${id}`);
    names.set(id, name);
  };
}

/** For numbers that stored data and tables know things by: throws where one is given away a second time. */
export function createDuplicateCheck(what: string): (id: number | string, name: string) => void {
  const names = new Map<number | string, string>();
  return (id, name) => {
    if (names.has(id)) throw new Error(`${names.get(id)} and ${name} both have the ${what} ${id}`);
    names.set(id, name);
  };
}

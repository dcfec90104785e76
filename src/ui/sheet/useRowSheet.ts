import { useState } from 'react';

interface Opened<Row> {
  row: Row;
  /** The sheet's key, so that each opening has a sheet of its own. */
  key: number;
}

/** Which row's sheet is drawn. A press that comes just as the last sheet closes opens a new one, also on the same row. */
export function useRowSheet<Row>() {
  const [opened, setOpened] = useState<Opened<Row>>();
  return {
    opened,
    open: (row: Row) => setOpened(last => ({ row, key: last ? last.key + 1 : 0 })),
    /** For the sheet that is drawn now; a newer one stays. */
    onClosed: () => setOpened(current => (current === opened ? undefined : current)),
  };
}

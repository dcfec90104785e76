/*
 * Turns a factory log into lines of text, leaving out process, pieces or weight where the log's
 * flags say so.
 */
import type { FactoryChainEntry, FactoryChainLogData } from './productionListItem';

export interface FactoryChainLine {
  date: string;
  label: string;
  /** Pieces and weight, as far as the company tells them. */
  amount: string;
}

export function factoryChainLines(log: FactoryChainLogData): FactoryChainLine[] {
  // An amount of "120" and "5" gives "120 / 5KG". An empty or hidden part drops out together with
  // its slash.
  return log.list.map(entry => ({
    date: entry.fmd_time.split(' ')[0] ?? '',
    label: labelOf(entry, log.show_process),
    amount: [
      log.show_quantity && entry.fdml_quantity,
      log.show_kilogram && entry.fdml_kilogram && `${entry.fdml_kilogram}KG`,
    ]
      .filter(Boolean)
      .join(' / '),
  }));
}

function labelOf({ factory_name, process_name, type_name }: FactoryChainEntry, showsProcess: boolean) {
  const factory = factory_name && `【${factory_name}】`;
  return factory + (showsProcess ? process_name : '') + type_name;
}

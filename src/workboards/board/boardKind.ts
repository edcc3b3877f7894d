import type { ApiResponse, CardParameters, DataRecord, QueryOperation } from '../../core/types'

/*
 * A board is data: the kinds of records that stand on it as tiles, its columns, and what each drop asks the service for.
 * `Workboard` draws it, from a store that `workboardStore` makes for it.
 */
export interface BoardKind {
  /** Names the board to screen readers, and its place in the browser's history. */
  name: string
  /** What a row stands for, as "asset", and the field that holds its key. */
  rowName: string
  rowKey: string
  /** Describes the rows to the filter. */
  schema: string
  /** In the order of the work. People begin new ones from here, and open their lists. */
  documents: BoardDocument[]
  columns: BoardColumn[]
  drops: Drop[]
}

export interface BoardDocument {
  /** As people call it: "Work Order". */
  name: string
  entityName: string
  resource: string
  listCard: string
  tile: TileKind
}

export interface BoardColumn {
  /** Names the column. One without tiles shows that field of its row. */
  field: string
  title: string
  /** In pixels, at least. */
  width?: number
  tile?: TileKind
  /** Where a row holds the records that stand here. Without it, none do. */
  path?: string
  /** Only those that have come so far. Without it, all of them. */
  disposition?: string
  /** Without it, always. */
  isShown?: () => boolean
}

/** One way for tiles to go: from these columns to that one, on its free space or on one of its tiles. */
export interface Drop {
  from: string[]
  to: string
  isOntoTile?: boolean
  /** Says more than "Drop here" while such a tile is dragged. */
  caption?: string
  request: BoardRequest
  /** For such records the card asks people first, and the board sends nothing by itself. */
  asksFirst?: (record: DataRecord) => boolean
}

/** By name: those of the row, of the dragged record and of the one that it is dropped on. */
export type Ids = Record<string, number>

/** Makes or moves one record. Answers with the rows of the board's page. */
export type BoardRequest = (ids: Ids, operation: QueryOperation) => Promise<ApiResponse<DataRecord[]>>

/** How the records of one kind look on a board. */
export interface TileKind {
  /** The field that holds their key. */
  key: string
  card: string
  /** A CSS colour, for the strip. */
  color: string
  title: (record: DataRecord) => string
  line?: (record: DataRecord) => string
  /** Stands at the end of the line, and leads to further records. */
  lineLink?: (record: DataRecord) => { card: string; name: string; parameters: CardParameters }
  /** Told to whoever looks closer. Nothing until the details are there, if it takes them. */
  about: (record: DataRecord, details?: DataRecord) => TipLine[] | undefined
  sign?: (record: DataRecord, details?: DataRecord) => Sign | undefined
  /** What the sign stands for. */
  state?: (record: DataRecord, details?: DataRecord) => TipLine[] | undefined
  /** Read when somebody first looks at the tile. */
  readDetails?: (record: DataRecord) => Promise<DataRecord>
}

export type Sign = 'open' | 'blocked' | 'checked'

export interface TipLine {
  name?: string
  value?: string | string[] | null
}

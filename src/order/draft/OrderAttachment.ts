/** A picture of an order. */
export type OrderAttachment = ServerOrderAttachment | LocalOrderAttachment;

export interface ServerOrderAttachment {
  kind: 'server';
  galleryId: string;
  /** A file name, a path under the upload directory, or a whole address. */
  fileUrl: string;
  relationId: string;
  relationType: string;
  targetId: string;
  captionName: string;
  uploadDate: string;
  /** Removed by the user; the next save deletes it on the server. */
  deleted?: boolean;
}

/** Not yet uploaded. */
export interface LocalOrderAttachment {
  kind: 'local';
  /** May start with "file://". */
  localPath: string;
  captionName: string;
  mime?: string;
}

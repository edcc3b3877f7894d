/** A file as the service takes it, its content as a data URL. Names may repeat: the time tells them apart. */
export const newDocument = (name: string, file: string) => ({
  documentId: 0,
  providerId: 1,
  name: name.replace(/\.|$/, `-${Date.now()}$&`),
  path: 'VantrelDocument',
  file,
  IsActive: true,
  CreatedOn: new Date().toJSON(),
})
